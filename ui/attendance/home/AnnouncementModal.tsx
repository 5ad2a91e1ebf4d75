/*
 * Shows one announcement in a dialog for as long as it is mounted. The header and the closing
 * button keep their places while the title and the text scroll between them, because the dialog's
 * height is capped at 90% of the window's.
 */
import { Megaphone } from 'lucide-react';
import { Button, Dialog, DialogClose, DialogTitle, reachByKeyboard } from '../../core/controls';
import { watchSight } from '../../core/window/in-sight';
import type { Announcement } from '../state/records';
import { AnnouncementText } from './AnnouncementText';

interface AnnouncementModalProps {
  announcement: Announcement;
  /**
   * Has to unmount the modal: `open` is constant in there, so the dialog does not go away by
   * itself.
   */
  onClose(): void;
}

export function AnnouncementModal({ announcement, onClose }: AnnouncementModalProps) {
  // The description and the author may be missing, and each then leaves out its whole part, the
  // author's with the line above it. The id names the title's subject: 6 gives "announcement_6".
  const { id, title, description, time_ago, created_by_name } = announcement;
  return (
    <Dialog open onClose={onClose} className="flex max-h-[90dvh] max-w-120 flex-col">
      <header className="flex items-center gap-3 pr-8">
        <span className="grid size-10 shrink-0 place-items-center rounded-md bg-brand-tint text-brand">
          <Megaphone className="size-5" />
        </span>
        <div className="min-w-0">
          <DialogTitle>Announcement</DialogTitle>
          <p className="truncate text-xs text-faint">{time_ago}</p>
        </div>
      </header>
      {/* Reaches into the dialog's padding, so that the bar and the numbers of a long list stand beside the text. */}
      <div ref={reachByKeyboard} className="scroll-y -mr-4 -ml-3 mt-5 min-h-0 pr-2 pl-3">
        <h3
          ref={watchSight}
          data-subject={`announcement_${id}`}
          className="text-base font-semibold wrap-anywhere"
        >
          {title}
        </h3>
        {description && <AnnouncementText html={description} />}
        {created_by_name && (
          <p className="mt-4 border-t border-line pt-3 text-xs text-faint">
            Posted by: <bdi>{created_by_name}</bdi>
          </p>
        )}
      </div>
      <Button variant="outline" className="mt-6 w-full" onClick={onClose}>
        Close
      </Button>
      <DialogClose label="Close announcement" className="absolute top-5 right-5 rounded-full" />
    </Dialog>
  );
}
