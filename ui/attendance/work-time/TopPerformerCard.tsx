/*
 * Shows last week's top performer, or a line of text that tells a failed load from a week without
 * one. A looked-up profile takes precedence over the name and picture in the report.
 */
import { AvatarWithFallback, useProfileLookup } from '../../core/images';
import type { TopPerformer } from '../state/records';

const CARD = 'mt-2.5 flex items-center gap-3 rounded-lg border border-line p-3';

interface TopPerformerCardProps {
  performer?: TopPerformer;
  /** The report could not be loaded: there may be one. */
  isUnknown: boolean;
}

export function TopPerformerCard({ performer, isUnknown }: TopPerformerCardProps) {
  // Runs before the early return, as hooks must be called in the same order at each render, hence
  // the optional id.
  const known = useProfileLookup(performer?.id);
  if (!performer)
    return (
      <p className={`${CARD} text-sm text-faint`}>
        {isUnknown ? 'Couldn’t load the top performer' : 'No top performer data available'}
      </p>
    );
  // With || an empty name in the profile also falls back to the report's.
  const name = known?.name || performer.name;
  // A score of 0 is still shown, as "0.0%"; only undefined hides it.
  const { score } = performer;
  return (
    <div className={CARD}>
      <AvatarWithFallback src={known?.avatar || performer.profile_image} name={name} size={40} radius={20} />
      <span className="min-w-0 flex-1">
        <span className="block truncate text-sm font-medium">{name}</span>
        <span className="block truncate text-xs text-faint">Previous Week</span>
      </span>
      {score !== undefined && (
        <span className="text-right">
          <span className="block text-xs text-faint">Performance</span>
          <span className="text-sm font-medium">{score.toFixed(1)}%</span>
        </span>
      )}
    </div>
  );
}
