import { Construction } from 'lucide-react';
import { EmptyState } from '../core/controls';
import { ScreenFrame } from './ScreenFrame';

interface PlaceholderScreenProps {
  /** What will stand here, as a name that begins a sentence. */
  name: string;
  /** False in a window of its own, which has no frame. */
  framed?: boolean;
}

/** Stands in for a screen that is still to be built. */
export function PlaceholderScreen({ name, framed = true }: PlaceholderScreenProps) {
  const words = (
    <EmptyState
      icon={<Construction className="size-4.5" />}
      title={`${name} is not here yet`}
      text="This screen is still being built."
    />
  );
  if (!framed) return <main className="grid h-dvh place-content-center bg-surface">{words}</main>;
  return <ScreenFrame className="grid place-content-center">{words}</ScreenFrame>;
}
