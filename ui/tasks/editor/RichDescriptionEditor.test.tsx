import { act, render, screen } from '@testing-library/react';
import type { Editor } from '@tiptap/react';
import { createRef } from 'react';
import { expect, it, vi } from 'vitest';
import { type DescriptionEditorHandle, RichDescriptionEditor } from './RichDescriptionEditor';

const textbox = () => screen.getByRole('textbox', { name: 'Description' });
const editorOf = () => (textbox() as HTMLElement & { editor: Editor }).editor;

function write(text: string): void {
  act(() => textbox().focus());
  act(() => void editorOf().commands.insertContentAt(editorOf().state.doc.content.size - 1, text));
}

it('saves what was written when the employee leaves the text, and once', async () => {
  const onCommit = vi.fn();
  const onChange = vi.fn();
  const handle = createRef<DescriptionEditorHandle>();
  render(<RichDescriptionEditor ref={handle} value="Plan" onCommit={onCommit} onChange={onChange} />);
  write(' the week');
  expect(onChange).toHaveBeenLastCalledWith('Plan the week');
  expect(onCommit).not.toHaveBeenCalled();
  act(() => textbox().blur());
  act(() => textbox().blur());
  expect(onCommit.mock.calls).toEqual([['Plan the week']]);
  expect(handle.current?.getMarkdown()).toBe('Plan the week');
});

it('saves what was written to its own task when another takes its place', () => {
  const onCommit = vi.fn();
  const shown = (task: string) => (
    <RichDescriptionEditor key={task} value={task} onCommit={(text) => onCommit(task, text)} />
  );
  const { rerender } = render(shown('One'));
  write(' more');
  rerender(shown('Two'));
  expect(textbox().textContent).toBe('Two');
  expect(onCommit.mock.calls).toEqual([['One', 'One more']]);
});
