/*
 * Lays out a titled block with its heading beside the content, and a figure with a small caption
 * above it that may be any node, even a menu's trigger.
 */
import type { ReactNode } from 'react';

export function Section({ title, children }: { title: string; children: ReactNode }) {
  return (
    <section className="grid grid-cols-[168px_minmax(0,1fr)] gap-8 border-t border-line py-9 max-lg:grid-cols-1 max-lg:gap-4">
      <h2 className="text-base font-semibold">{title}</h2>
      <div className="min-w-0">{children}</div>
    </section>
  );
}

export function Exhibit({ caption, children }: { caption: ReactNode; children: ReactNode }) {
  return (
    <figure>
      <figcaption className="mb-2 text-xs text-faint">{caption}</figcaption>
      {children}
    </figure>
  );
}
