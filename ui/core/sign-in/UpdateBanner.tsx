/*
 * Shows a small notice, fixed in the top right corner, that a given version can be installed. It
 * keeps no state and does not hide itself: it hands each click to one of two callbacks, and
 * whoever renders it decides when it goes.
 */
import { Download, X } from 'lucide-react';
import { Button } from '../controls';

interface UpdateBannerProps {
  version: string;
  onDownload(): void;
  /**
   * Both "Later" and the close button end here, so closing the notice counts as postponing the
   * update and is not a third answer.
   */
  onPostpone(): void;
}

export function UpdateBanner({ version, onDownload, onPostpone }: UpdateBannerProps) {
  return (
    <section
      aria-label="Update Available"
      className="fixed top-2 right-2 z-toast flex w-75 animate-rise items-start gap-2.5 rounded-lg bg-surface p-3 shadow-md"
    >
      <Download className="mt-0.5 text-brand" />
      <div className="min-w-0 flex-1">
        <h2 className="text-sm font-medium">Update Available</h2>
        <p className="text-xs wrap-anywhere text-quiet">Version {version} is ready to install</p>
        <div className="mt-2 flex gap-2">
          <Button variant="outline" size="sm" onClick={onDownload}>
            Update Now
          </Button>
          <Button variant="quiet" size="sm" onClick={onPostpone}>
            Later
          </Button>
        </div>
      </div>
      <button
        type="button"
        aria-label="Close"
        className="grid size-5 shrink-0 place-items-center rounded-sm text-faint hover:text-ink"
        onClick={onPostpone}
      >
        <X className="size-3.5" />
      </button>
    </section>
  );
}
