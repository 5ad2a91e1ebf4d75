import { useCallback } from 'react';
import { sanitizeSummaryHtml } from '../../core/rich-text';
import { openClickedLink } from '../../core/window/links';

/**
 * A class in the text may name one of ours, so nothing in it is drawn outside its own box. That reaches into the padding around
 * it, where the numbers of a long list begin.
 */
const TEXT =
  '-ml-3 contain-paint pl-3 text-base wrap-anywhere [&>:first-child]:mt-0! [&>:last-child]:mb-0! [&_:is(b,strong,h1,h2,h3,h4,h5,h6)]:font-semibold [&_:is(ol,ul)]:my-[0.5lh] [&_:is(ol,ul)]:pl-[1.5em] [&_a]:text-brand [&_a]:underline [&_a]:underline-offset-2 [&_li+li]:mt-[0.25lh] [&_ol]:list-decimal [&_pre]:whitespace-pre-wrap [&_ul]:list-disc';

function RichText({ html }: { html: string }) {
  const fill = useCallback(
    (box: HTMLElement | null) => {
      if (!box) return;
      box.innerHTML = sanitizeSummaryHtml(html);
      box.addEventListener('click', openClickedLink);
      return () => box.removeEventListener('click', openClickedLink);
    },
    [html],
  );
  return <div ref={fill} className={TEXT} />;
}

interface SummaryItemProps {
  name: string;
  time: string;
  /** HTML. */
  message: string;
  /** HTML. */
  adminRemarks?: string | null;
}

export function SummaryItem({ name, time, message, adminRemarks }: SummaryItemProps) {
  return (
    <li className="rounded-lg border border-line px-5 py-4">
      <div className="mb-2 flex items-baseline gap-2">
        <h3 className="truncate text-base font-semibold">{name}</h3>
        <span className="shrink-0 text-xs text-faint">{time}</span>
      </div>
      <RichText html={message} />
      {adminRemarks && (
        <div className="mt-4 border-t border-line pt-3">
          <h4 className="text-xs font-semibold text-brand">Admin Remarks:</h4>
          <div className="mt-2 rounded-md bg-sunken px-3 py-2">
            <RichText html={adminRemarks} />
          </div>
        </div>
      )}
    </li>
  );
}
