import { Upload } from 'lucide-react';

/** Covers an area over which files are held: see `useFileDrop`. The area is `relative`. */
export function DropNotice({ title, text }: { title: string; text?: string }) {
  return (
    <div className="pointer-events-none absolute inset-0 z-panel grid bg-surface/90 p-2 text-center">
      <div className="grid place-content-center justify-items-center rounded-lg border-2 border-dashed border-brand">
        <span className="grid size-11 place-items-center rounded-full bg-brand-tint text-brand">
          <Upload className="size-5" />
        </span>
        <p className="mt-3 text-base font-semibold">{title}</p>
        {text && <p className="mt-0.5 text-sm text-quiet">{text}</p>}
      </div>
    </div>
  );
}
