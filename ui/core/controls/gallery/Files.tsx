/*
 * Shows an area that lists the names of files dropped on it, and beside it the notice as it looks
 * while files are held over. The files themselves are not kept or sent anywhere.
 */
import { useState } from 'react';
import { useFileDrop } from '../../uploads';
import { DropNotice } from '../DropNotice';
import { Exhibit } from './Section';

/** An area that takes files, as a conversation does. */
export function Files() {
  const [names, setNames] = useState<string[]>([]);
  // Each drop replaces the names of the one before. Without names the joined text is empty, and
  // the hint takes its place.
  const { isOver, handlers } = useFileDrop((files) => setNames(files.map(({ name }) => name)));
  return (
    <div className="flex flex-wrap gap-6">
      <Exhibit caption="Takes files">
        <div {...handlers} className="relative h-42 w-105 max-w-full rounded-lg border border-line p-4">
          {names.join(', ') || 'Drag some over here.'}
          {isOver && <DropNotice title="Drop files here" text="Release to upload to thread" />}
        </div>
      </Exhibit>
      <Exhibit caption="While some are held over it">
        <div className="relative h-42 w-105 max-w-full rounded-lg border border-line">
          <DropNotice title="Drop files here" text="Release to upload to thread" />
        </div>
      </Exhibit>
    </div>
  );
}
