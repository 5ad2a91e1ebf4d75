/*
 * Shows how far an update has come, drawn entirely from the Updates object it is given; it starts
 * nothing itself and has no buttons. The stage picks the icon, the heading and the sentence below,
 * while the log is listed underneath in its own order.
 */
import { CircleCheck, Download } from 'lucide-react';
import { UpdateProgress, UpdateVersions } from '../core/updates/UpdateDownload';
import { SignInCard } from './Card';
import type { Updates } from './updates';

/** Stands in place of the sign-in card while an update comes in. */
export function UpdateScreen({ updates }: { updates: Updates }) {
  // Only 'downloaded' has words of its own; any other stage gets the downloading ones. The
  // progress bar needs exactly 'downloading', because the fields of that stage are spread into it
  // as props. The versions appear once both are known, so a missing one hides the pair.
  const { stage, currentVersion, newVersion, log } = updates;
  // The placeholder fills the list only while the log is empty; the first real line replaces it.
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
      {currentVersion && newVersion && <UpdateVersions current={currentVersion} next={newVersion} />}
      {stage.name === 'downloading' && <UpdateProgress {...stage} />}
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
