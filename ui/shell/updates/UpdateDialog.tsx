/*
 * Draws one stage of an update as a dialog. The words and the next step come from `wordsOf`,
 * `Details` adds what needs more than words, and both buttons only call back, so the stage itself
 * is changed by the owner.
 */
import {
  Button,
  Dialog,
  DialogFooter,
  DialogText,
  DialogTitle,
  DotSpinner,
  reachByKeyboard,
} from '../../core/controls';
import { UpdateProgress, UpdateVersions } from '../../core/updates/UpdateDownload';
import { writeOnBelow } from '../../core/window/use-write-on';
import { type Decision, type OpenStage, wordsOf } from './words';

function Details({ stage }: { stage: OpenStage }) {
  switch (stage.name) {
    case 'checking':
      return <DotSpinner size="md" className="my-6" />;
    case 'available':
      // A release without notes, or with notes that were blank and trimmed to nothing, shows no
      // box.
      return (
        stage.release.notes && (
          <p
            ref={reachByKeyboard}
            className="scroll-y mt-4 max-h-50 rounded-lg border border-line bg-sunken py-2.5 pr-1 pl-3 text-sm whitespace-pre-line wrap-anywhere text-quiet"
          >
            {stage.release.notes}
          </p>
        )
      );
    case 'downloading':
      // The running version may be unknown, and then the pair of versions is left out. The numbers
      // of the progress are missing until the first report.
      return (
        <>
          {stage.release.current && (
            <UpdateVersions current={stage.release.current} next={stage.release.version} />
          )}
          <UpdateProgress {...stage} />
        </>
      );
    // `unchecked`, `latest` and `downloaded` are told by their words alone.
    default:
      return null;
  }
}

interface UpdateDialogProps {
  stage: OpenStage;
  onClose(): void;
  onDecide(decision: Decision): void;
}

/** Everything about the next version, from the check to the restart. It can be closed at any time. */
export function UpdateDialog({ stage, onClose, onDecide }: UpdateDialogProps) {
  const { title, text, details, action } = wordsOf(stage);
  // True for `available` and `downloaded`, where closing means "Later". A failed check has an
  // action too, "Try Again", but is only a notice, so its other button says "Close".
  const asks = action && stage.name !== 'unchecked';
  // Only a dialog that asks nothing hands its key presses to `writeOnBelow`.
  return (
    <Dialog open onClose={onClose} onKeyDown={(event) => asks || writeOnBelow(event, onClose)}>
      <div role="status">
        <DialogTitle>{title}</DialogTitle>
        {text && <DialogText>{text}</DialogText>}
        {details && (
          <p className="mt-1 truncate text-xs text-faint" title={details}>
            {details}
          </p>
        )}
      </div>
      <Details stage={stage} />
      <DialogFooter>
        <Button variant="outline" onClick={onClose}>
          {asks ? 'Later' : 'Close'}
        </Button>
        {action && <Button onClick={() => onDecide(action.does)}>{action.name}</Button>}
      </DialogFooter>
    </Dialog>
  );
}
