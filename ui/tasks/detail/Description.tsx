/*
 * Shows a task's description in an editor and hands over what the employee types. Each change goes
 * out through keepDescription and the finished text through describeTask, both with the text that
 * writing began from. What is kept comes back through useUnsavedDescription, and its state decides
 * which text the editor gets and which note stands below.
 */
import { useEffect, useEffectEvent, useRef } from 'react';
import { Button } from '../../core/controls';
import { useOnlineStatus } from '../../core/network';
import type { Task } from '../data/records';
import { RichDescriptionEditor } from '../editor/RichDescriptionEditor';
import {
  describeTask,
  forgetDescription,
  keepDescription,
  saveKeptDescription,
  useUnsavedDescription,
} from './unsaved-description';

function RefusedNote({ task }: { task: number }) {
  return (
    <p role="status" className="mt-3 flex items-center gap-1 text-xs text-danger-ink">
      This text isn't saved.
      <Button size="sm" variant="quiet" onClick={() => saveKeptDescription(task)} className="ml-1">
        Try again
      </Button>
      <Button size="sm" variant="quiet" onClick={() => forgetDescription(task)}>
        Discard it
      </Button>
    </p>
  );
}

/** The description, saved when the employee leaves it. */
export function Description({ task, canEdit }: { task: Task; canEdit: boolean }) {
  const { id, description = '' } = task;
  const unsaved = useUnsavedDescription(id);
  // While the state is 'writing' the editor's value stays the task's own description. In the other
  // states the kept text takes its place, so a refused one stays in view.
  const isWritten = unsaved !== undefined && unsaved.state !== 'writing';
  const isOnline = useOnlineStatus();
  /** What stood there when the employee began to write. */
  const before = useRef<string>(undefined);
  // Runs on mounting and takes up a text left earlier. A refused one is left to the buttons of the
  // note.
  const resume = useEffectEvent(() => {
    if (unsaved && unsaved.state !== 'refused') saveKeptDescription(id);
  });
  useEffect(() => resume(), []);

  if (!canEdit && !description) return <p className="text-md text-faint">No description</p>;
  return (
    <>
      <RichDescriptionEditor
        value={isWritten ? unsaved.text : description}
        editable={canEdit}
        placeholder="Add description… Paste Markdown and it keeps its formatting."
        onChange={(text) => {
          // Only the first change sets this. If the description changes from A to B during the
          // writing, A is still what gets passed on.
          before.current ??= description;
          keepDescription(id, text, before.current);
        }}
        onCommit={(text) => {
          // Without a change before it, a commit has no remembered text and takes the current
          // description.
          describeTask(id, text, before.current ?? description);
          before.current = undefined;
        }}
      />
      {unsaved?.state === 'refused' && <RefusedNote task={id} />}
      {unsaved?.state === 'ready' && !isOnline && (
        <p className="mt-3 text-xs text-faint">This text is saved once there is a network again.</p>
      )}
    </>
  );
}
