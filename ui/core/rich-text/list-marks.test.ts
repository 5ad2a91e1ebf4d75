import type { ClipboardEvent } from 'react';
import { expect, it, vi } from 'vitest';
import { pasteWithMarks } from './list-marks';

// Marks are placed by the letters before them: "Agenda" has six, so "2." goes to the line that
// begins after six letters, and "3." after nine, behind "Tea". Blank lines have no letters and get
// none.
it.each([
  [
    '<p>Agenda</p><ol start="2"><li>Tea</li><li>Soup</li></ol>',
    'Agenda\r\n\r\nTea\r\nSoup',
    'Agenda\n\n2. Tea\n3. Soup',
  ],
  ['<ul><li>Tea</li><li>Soup</li></ul>', 'Tea\nSoup', '- Tea\n- Soup'],
  [
    '<ul><li aria-checked="true">Tea</li><li aria-checked="false">Soup</li></ul>',
    'Tea\nSoup',
    '- [x] Tea\n- [ ] Soup',
  ],
  ['', 'Tea\vat 3\u2028Soup', 'Tea\nat 3\nSoup'],
  ['', 'Tea\r\nSoup', undefined],
  // They are there already, or a few words were copied out of a list.
  ['<ul><li>Tea</li><li>Soup</li></ul>', '- Tea\n- Soup', undefined],
  ['<ol><li>Tea</li></ol>', 'Tea', undefined],
])('%j is pasted into a plain text with the marks of its lists', (html, text, pasted) => {
  document.execCommand = vi.fn();
  const clipboardData = new DataTransfer();
  clipboardData.setData('text/html', html);
  clipboardData.setData('text/plain', text);
  const preventDefault = vi.fn();
  pasteWithMarks({ clipboardData, preventDefault } as unknown as ClipboardEvent);
  // With undefined expected, the default must not be prevented, or nothing would be pasted at all.
  if (pasted === undefined) expect(preventDefault).not.toHaveBeenCalled();
  else expect(document.execCommand).toHaveBeenCalledWith('insertText', false, pasted);
});
