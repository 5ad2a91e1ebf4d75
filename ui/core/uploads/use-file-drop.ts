import { type DragEvent, useState } from 'react';
import { isolated } from '../text';
import { toast } from '../toast';

const carriesFiles = ({ dataTransfer }: DragEvent) => dataTransfer.types.includes('Files');

/** The files that can be sent; folders and empty files only look like one, and are refused. */
function droppedFiles({ items }: DataTransfer): File[] {
  const entries = [...items].filter(({ kind }) => kind === 'file');
  return entries.flatMap((item) => {
    const file = item.getAsFile();
    if (file?.name && file.size > 0 && !item.webkitGetAsEntry()?.isDirectory) return file;
    toast.error('Invalid File', `File "${isolated(file?.name || 'unknown')}" is invalid. Please try again.`);
    return [];
  });
}

/**
 * Takes the files that are dropped on an area, which gets the handlers. `isOver` is true while some are held over it:
 * draw a `DropNotice` then. Other things that are dragged go their own way.
 */
export function useFileDrop(onFiles: (files: File[]) => void) {
  const [isOver, setOver] = useState(false);

  const take = (handle: (event: DragEvent) => void) => (event: DragEvent) => {
    if (!carriesFiles(event)) return;
    event.preventDefault();
    event.stopPropagation();
    handle(event);
  };

  return {
    isOver,
    handlers: {
      onDragEnter: take(() => setOver(true)),
      onDragOver: take(() => setOver(true)),
      onDragLeave: take(({ currentTarget, relatedTarget }) =>
        setOver(currentTarget.contains(relatedTarget as Node | null)),
      ),
      onDrop: take(({ dataTransfer }) => {
        setOver(false);
        const files = droppedFiles(dataTransfer);
        if (files.length > 0) onFiles(files);
      }),
    },
  };
}
