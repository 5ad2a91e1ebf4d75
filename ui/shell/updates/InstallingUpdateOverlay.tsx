/*
 * Shows a dialog that names the version about to start.
 */
import { Dialog, DialogText, DialogTitle, DotSpinner } from '../../core/controls';

interface InstallingUpdateOverlayProps {
  version: string;
}

/** Keeps the window still for the moment until it goes. */
export function InstallingUpdateOverlay({ version }: InstallingUpdateOverlayProps) {
  // A request to close does nothing: the dialog goes only when `UpdateProvider` leaves the
  // `installing` stage.
  return (
    <Dialog open onClose={() => {}} className="text-center">
      <DotSpinner className="mt-2 mb-5" />
      <DialogTitle>Installing Update</DialogTitle>
      <DialogText>Rivive closes now and starts again as version {version}.</DialogText>
    </Dialog>
  );
}
