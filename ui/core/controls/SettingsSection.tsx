import type { ReactNode } from 'react';

interface SectionProps {
  title: string;
  text?: string;
  children: ReactNode;
}

/** One subject of the settings: what it is about at the left, its controls at the right. */
export function SettingsSection({ title, text, children }: SectionProps) {
  return (
    <section className="grid max-w-200 grid-cols-[13rem_minmax(0,1fr)] gap-x-12 border-t border-line py-7 first:border-t-0 max-md:grid-cols-1 max-md:gap-y-3">
      <div>
        <h2 className="text-base font-semibold">{title}</h2>
        {text && <p className="mt-1 text-sm text-quiet">{text}</p>}
      </div>
      <div className="min-w-0">{children}</div>
    </section>
  );
}
