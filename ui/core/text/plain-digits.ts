const DIGIT = /\p{Nd}/u;

/** Unicode has the ten digits of each script in a row, from its 0. */
function plain(digit: string): string {
  const code = digit.codePointAt(0) as number;
  let zero = code;
  while (DIGIT.test(String.fromCodePoint(zero - 1))) zero--;
  return String((code - zero) % 10);
}

/** A number of any script as it is written in this one: "１２．５" and "١٢٫٥" are 12.5. */
export const plainDigits = (text: string): string =>
  text
    .replace(/[！-～]/g, (wide) => String.fromCharCode(wide.charCodeAt(0) - 0xfee0))
    .replace(/[٫٬]/g, (sign) => (sign === '٫' ? '.' : ','))
    .replace(/\p{Nd}/gu, plain);
