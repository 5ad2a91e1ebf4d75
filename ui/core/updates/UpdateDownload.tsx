/*
 * Shows an update of the desktop app in two independent pieces: how far its download has come, and
 * which version follows which. Both keep no state, so the bar moves when the caller renders it
 * again with new numbers.
 */
import { ArrowRight } from 'lucide-react';
import { formatFileSize } from '../toast/format-file-size';

const size = (bytes: number) => formatFileSize(bytes, 1);

interface UpdateProgressProps {
  /**
   * From 0 to 100: it serves unchanged as the width of the bar, as its accessible value and as
   * text. It is not derived from the byte counts, so the caller keeps them in step.
   */
  percent?: number;
  /** Bytes. */
  transferred?: number;
  total?: number;
}

/**
 * The byte counts appear once both are known and above zero; with 0 bytes transferred the text is
 * still "Downloading...".
 */
export function UpdateProgress({ percent = 0, transferred, total }: UpdateProgressProps) {
  return (
    <div className="mt-5">
      <div
        role="progressbar"
        aria-label="Downloading Update"
        aria-valuenow={percent}
        className="h-1.5 overflow-hidden rounded-full bg-track"
      >
        <div
          className="h-full rounded-full bg-brand transition-[width] duration-base"
          style={{ width: `${percent}%` }}
        />
      </div>
      <p className="mt-2 flex justify-between text-xs text-faint tabular-nums">
        <span>{transferred && total ? `${size(transferred)} / ${size(total)}` : 'Downloading...'}</span>
        <span>{percent}%</span>
      </p>
    </div>
  );
}

/**
 * `min-w-0` lets the block shrink below the width of its text inside the flex row; without it a
 * long version would not be truncated.
 */
const Version = ({ label, version }: { label: string; version: string }) => (
  <div className="min-w-0">
    <dt className="text-xs text-faint">{label}</dt>
    <dd className="truncate text-sm font-medium">v{version}</dd>
  </div>
);

/** From which version an update leads to which. */
export function UpdateVersions({ current, next }: { current: string; next: string }) {
  return (
    <dl className="mt-5 flex items-center gap-4">
      <Version label="Current" version={current} />
      <ArrowRight className="text-mute" />
      <Version label="New" version={next} />
    </dl>
  );
}
