import { Mark, OfferCard } from '../../core/controls';

interface WelcomeWalkthroughDialogProps {
  onStart(): void;
  onClose(): void;
}

/** Offers the tour, so that anyone who would rather begin the day can simply do that. */
export function WelcomeWalkthroughDialog({ onStart, onClose }: WelcomeWalkthroughDialogProps) {
  return (
    <OfferCard
      icon={<Mark className="size-4" />}
      title="Welcome to Rivive"
      text="A look around takes half a minute."
      action="Show me around"
      onAccept={onStart}
      otherwise="No, thanks"
      onDecline={onClose}
    />
  );
}
