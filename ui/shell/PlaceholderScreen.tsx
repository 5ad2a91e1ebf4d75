import { Construction } from 'lucide-react';
import { EmptyState } from '../core/controls';

/** Stands in for a screen that is still to be built. Its `name` begins a sentence. */
export function PlaceholderScreen({ name }: { name: string }) {
  return (
    <EmptyState
      icon={<Construction className="size-4.5" />}
      title={`${name} is not here yet`}
      text="This screen is still being built."
      className="h-full justify-center"
    />
  );
}
