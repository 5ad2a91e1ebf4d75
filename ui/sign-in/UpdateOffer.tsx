/*
 * Words the offer of an update as a new version or, after a failed download, as another try. When
 * to show it is up to the caller, whose two callbacks go to the card unchanged.
 */
import { Download } from 'lucide-react';
import { OfferCard } from '../core/controls';
import type { Updates } from './updates';

interface UpdateOfferProps {
  updates: Updates;
  onAccept(): void;
  onDecline(): void;
}

export function UpdateOffer({ updates: { newVersion, hasFailed }, ...answers }: UpdateOfferProps) {
  return (
    <OfferCard
      icon={<Download />}
      title="Update Available"
      text={`Version ${newVersion} ${hasFailed ? 'could not be downloaded' : 'is ready to install'}`}
      action={hasFailed ? 'Try Again' : 'Update Now'}
      className="fixed top-2 right-2 z-toast"
      {...answers}
    />
  );
}
