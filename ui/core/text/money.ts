/** An exact decimal number: `digits` divided by ten to the power of `places`. Sums of money never go through floats. */
export interface Decimal {
  readonly digits: bigint;
  readonly places: number;
}

const WRITTEN = /^\s*([+-]?)(\d*)\.?(\d*)\s*$/;

/** Both numbers as digits with the same places. */
function aligned(a: Decimal, b: Decimal): [a: bigint, b: bigint, places: number] {
  const places = Math.max(a.places, b.places);
  const digits = (one: Decimal) => one.digits * 10n ** BigInt(places - one.places);
  return [digits(a), digits(b), places];
}

export const Decimal = {
  ZERO: { digits: 0n, places: 0 } as Decimal,

  /** Reads a number or its text, as servers and fields give it; null for anything else. */
  parse(value: unknown): Decimal | null {
    const [, sign = '', whole = '', part = ''] = WRITTEN.exec(String(value ?? '')) ?? [];
    if (!whole && !part) return null;
    return { digits: BigInt(`${whole}${part}`) * (sign === '-' ? -1n : 1n), places: part.length };
  },

  /** `parse`, with 0 for what is no number. */
  read(value: unknown): Decimal {
    return Decimal.parse(value) ?? Decimal.ZERO;
  },

  plus(a: Decimal, b: Decimal): Decimal {
    const [first, second, places] = aligned(a, b);
    return { digits: first + second, places };
  },

  minus(a: Decimal, b: Decimal): Decimal {
    const [first, second, places] = aligned(a, b);
    return { digits: first - second, places };
  },

  times(a: Decimal, b: Decimal): Decimal {
    return { digits: a.digits * b.digits, places: a.places + b.places };
  },

  /** Negative when `a` is the smaller number, 0 when both are the same. */
  compare(a: Decimal, b: Decimal): number {
    const [first, second] = aligned(a, b);
    return first < second ? -1 : Number(first > second);
  },
};

/** In whole cents; an exact half goes up. */
export function inCents({ digits, places }: Decimal): Decimal {
  const size = digits < 0n ? -digits : digits;
  const unit = 10n ** BigInt(places);
  const cents = (size * 200n + unit) / (unit * 2n);
  return { digits: digits < 0n ? -cents : cents, places: 2 };
}

/** Dollars with exactly two decimals, such as "$1234.50". */
export function formatMoney(amount: Decimal): string {
  const { digits } = inCents(amount);
  const cents = String(digits < 0n ? -digits : digits).padStart(3, '0');
  return `${digits < 0n ? '-' : ''}$${cents.slice(0, -2)}.${cents.slice(-2)}`;
}
