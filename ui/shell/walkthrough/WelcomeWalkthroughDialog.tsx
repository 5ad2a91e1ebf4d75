import { Mark, OfferCard } from '../../core/controls';

interface WelcomeWalkthroughDialogProps {
  onStart(): void;
  onClose(): void;
}

/** Offers the tour, so that whoever would rather begin the day can simply do that. */
export function WelcomeWalkthroughDialog({ onStart, onClose }: WelcomeWalkthroughDialogProps) {
  return (
    <OfferCard
      icon={<Mark className="size-4" />}
      title="Welcome to Rivive"
      text="See in half a minute where to find what."
      action="Show Me Around"
      onAccept={onStart}
      otherwise="No, Thanks"
      onDecline={onClose}
    />
  );
}
