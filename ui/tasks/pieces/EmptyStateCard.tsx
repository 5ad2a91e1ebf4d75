import type { ReactNode } from 'react';
import { Button, EmptyState } from '../../core/controls';

interface EmptyStateCardProps {
  /** On the corner of the drawing; a tick when left out. */
  icon?: ReactNode;
  title: string;
  text?: string;
  actions?: readonly { label: string; onClick(): void; primary?: boolean; icon?: ReactNode }[];
  tone?: 'neutral' | 'error';
}

/** What stands in place of a list: why it is empty, and the next steps. */
export function EmptyStateCard({ actions = [], tone = 'neutral', ...state }: EmptyStateCardProps) {
  return (
    <EmptyState {...state} failed={tone === 'error'} className="card-in">
      {actions.length > 0 &&
        actions.map(({ label, icon, primary, onClick }) => (
          <Button key={label} variant={primary ? 'primary' : 'outline'} onClick={() => onClick()}>
            {icon}
            {label}
          </Button>
        ))}
    </EmptyState>
  );
}
