/*
 * Gives the assistant's settings sections one layout, with optional buttons in a row at the right
 * above the content, and a bordered line for a list that is still empty.
 */
import type { ReactNode } from 'react';
import { SettingsSection } from '../../core/controls';

interface AssistantSettingsSectionProps {
  title: string;
  text?: string;
  /** Buttons for the whole section. */
  action?: ReactNode;
  children: ReactNode;
}

/**
 * Without an action the row is left out altogether, so no gap stays above the content.
 */
export function AssistantSettingsSection({ title, text, action, children }: AssistantSettingsSectionProps) {
  return (
    <SettingsSection title={title} text={text}>
      {action && <div className="-mt-1 mb-3 flex justify-end gap-2">{action}</div>}
      {children}
    </SettingsSection>
  );
}

/** Stands where a list will be. */
export const NothingYet = ({ children }: { children: ReactNode }) => (
  <p className="rounded-lg border border-line px-4 py-3 text-sm text-quiet">{children}</p>
);
