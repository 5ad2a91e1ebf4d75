/*
 * Checks that letters of other scripts survive in file names and that a blank left at the cut
 * goes.
 */
import { expect, it } from 'vitest';
import { safeDocumentFileName } from './download';

it.each([
  ['Q3: Sales/Plan!', 'Q3 SalesPlan'],
  ['Отчёт  за март', 'Отчёт за март'],
  ['会議の記録', '会議の記録'],
  ['हिन्दी', 'हिन्दी'],
  ['🎉 …', 'document'],
  [`${'x'.repeat(79)} y`, 'x'.repeat(79)],
])('names the file of %j %j', (title, name) => expect(safeDocumentFileName(title)).toBe(name));
