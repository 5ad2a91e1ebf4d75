/*
 * Shows a meeting address in one line with a button that copies it.
 */
import { Link } from 'lucide-react';
import { toast } from '../../../core/toast';
import { openClickedLink } from '../../../core/window/links';
import { webAddressOf } from '../../data/links';

/** Where to join. Somebody else has typed it: what is no web address stays text. */
export function JoinLink({ address }: { address: string }) {
  // Only the target of the link comes from this result. The text, the tooltip and the copy keep
  // the address as it was typed.
  const link = webAddressOf(address);
  // The second handler takes a refused clipboard, for example when permission is denied, so the
  // employee is told and no rejection is left over.
  const copy = () =>
    navigator.clipboard.writeText(address).then(
      () => toast.success('Link copied', 'Meeting link copied to clipboard'),
      () => toast.error('Couldn’t copy the link'),
    );
  return (
    <div className="flex h-9 items-center gap-3 pl-2 text-sm">
      <Link className="text-faint" />
      {link ? (
        <a
          href={link}
          title={address}
          onClick={openClickedLink}
          className="min-w-0 flex-1 truncate text-brand hover:underline"
        >
          {address}
        </a>
      ) : (
        <span className="min-w-0 flex-1 truncate">{address}</span>
      )}
      <button
        type="button"
        onClick={copy}
        className="h-7 shrink-0 rounded-md px-2 text-sm font-medium text-brand transition-colors hover:bg-brand-tint"
      >
        Copy
      </button>
    </div>
  );
}
