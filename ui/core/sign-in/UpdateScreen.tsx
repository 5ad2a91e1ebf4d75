/*
 * Shows how an app update is coming along, in the same card frame that the sign-in uses. It only
 * reads what `updates` holds: the stage picks the icon, the heading and whether a progress bar is
 * there, while the versions and the log are shown as they come. Nothing here starts, stops or
 * retries an update.
 */
import { ArrowRight, CircleCheck, Download } from 'lucide-react';
import { formatFileSize } from '../toast/format-file-size';
import { SignInCard } from './Card';
import type { UpdateStage, Updates } from './updates';

/**
 * Picks the one member of the union whose name is 'downloading', so that the bar can take the
 * stage itself as its props, and only after the name was checked.
 */
type Downloading = Extract<UpdateStage, { name: 'downloading' }>;

/**
 * Both sizes pass through here, so that the part and the whole are formatted alike.
 */
const size = (bytes: number) => formatFileSize(bytes, 1);

/**
 * A missing percent counts as 0, which keeps the width valid CSS: 40 gives "40%", and undefined
 * would otherwise give "undefined%". The sizes need both numbers; while either is missing or still
 * 0, "Downloading..." stands in their place.
 */
function Progress({ percent = 0, transferred, total }: Downloading) {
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
 * Without `min-w-0` a flex child does not shrink below its text, and a long version would push the
 * row wide instead of being cut off.
 */
const Version = ({ label, version }: { label: string; version: string }) => (
  <div className="min-w-0">
    <dt className="text-xs text-faint">{label}</dt>
    <dd className="truncate text-sm font-medium">v{version}</dd>
  </div>
);

/** Stands in place of the sign-in card while an update comes in. */
export function UpdateScreen({ updates }: { updates: Updates }) {
  // The heading and icon know only 'downloaded' and everything else, so any other stage reads as
  // downloading; the bar is stricter and needs the stage 'downloading' itself.
  const { stage, currentVersion, newVersion, log } = updates;
  // An empty log gets one line of its own, so the list is not blank before the first message.
  const lines = log.length > 0 ? log : ['Initializing update service...'];
  return (
    <SignInCard>
      <div className="mt-7 flex items-center gap-3.5" role="status">
        <span className="grid size-10 shrink-0 place-items-center rounded-full bg-brand-tint text-brand">
          {stage.name === 'downloaded' ? (
            <CircleCheck className="size-5" />
          ) : (
            <Download className="size-5 animate-typing" />
          )}
        </span>
        <div>
          <h1 className="text-lg font-semibold">
            {stage.name === 'downloaded' ? 'Update Ready!' : 'Downloading Update'}
          </h1>
          <p className="text-sm text-quiet">
            {stage.name === 'downloaded'
              ? 'Restarting to apply the update...'
              : 'This may take a few moments...'}
          </p>
        </div>
      </div>
      {currentVersion && newVersion && (
        <dl className="mt-5 flex items-center gap-4">
          <Version label="Current" version={currentVersion} />
          <ArrowRight className="text-mute" />
          <Version label="New" version={newVersion} />
        </dl>
      )}
      {stage.name === 'downloading' && <Progress {...stage} />}
      <section className="mt-6 rounded-lg border border-line">
        <h2 className="border-b border-line px-3 py-2 text-xs font-medium">Update Log</h2>
        <ol className="min-h-24 space-y-1 px-3 py-2.5 text-2xs text-quiet">
          {lines.map((line, n) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: the same line may stand there twice
            <li key={n} className="truncate" title={line}>
              {line}
            </li>
          ))}
        </ol>
      </section>
      <p className="mt-5 truncate text-xs text-faint">Rivive starts again when the update is in place.</p>
    </SignInCard>
  );
}
