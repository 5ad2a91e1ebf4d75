/*
 * Checks how Decimal reads, reckons and compares, and how formatMoney rounds to cents.
 */
import { expect, it } from 'vitest';
import { Decimal, formatMoney } from './money';

// The last amount has more digits than a float can hold exactly.
it.each([
  [1234.5, '$1234.50'],
  ['1234.5', '$1234.50'],
  ['.005', '$0.01'],
  ['1.005', '$1.01'],
  ['0.0049999', '$0.00'],
  ['12.', '$12.00'],
  [' 7 ', '$7.00'],
  ['-12.5', '-$12.50'],
  [0, '$0.00'],
  ['.', '$0.00'],
  ['', '$0.00'],
  ['a lot', '$0.00'],
  [undefined, '$0.00'],
  ['90071992547409931.27', '$90071992547409931.27'],
])('writes %j as %s', (value, text) => {
  expect(formatMoney(Decimal.read(value))).toBe(text);
});

// The product is 115 thousandths, and its half cent goes up: (115 * 200 + 1000) / 2000 is 12.
it('counts without the drift of floats', () => {
  const [tenth, fifth, rate] = ['0.1', '0.2', '1.15'].map(Decimal.read) as [Decimal, Decimal, Decimal];
  expect(Decimal.compare(Decimal.plus(tenth, fifth), Decimal.read('0.30'))).toBe(0);
  expect(Decimal.compare(Decimal.minus(tenth, fifth), Decimal.ZERO)).toBeLessThan(0);
  expect(formatMoney(Decimal.times(rate, Decimal.read(0.1)))).toBe('$0.12');
});
