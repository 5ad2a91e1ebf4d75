import type { ComponentProps } from 'react';
import { cn } from '../../../core/controls';
import { completeAddress, hiddenTarget, plainAddress } from '../../../core/text';
import { openLink } from '../../../core/window/links';

export const openExternalLink = (address: string): Promise<void> => openLink(completeAddress(address));

/** The browser shows a title to the mouse alone. */
const TITLE_ON_FOCUS =
  'relative focus-visible:after:absolute focus-visible:after:top-full focus-visible:after:left-0 focus-visible:after:z-tooltip focus-visible:after:mt-1 focus-visible:after:w-max focus-visible:after:max-w-100 focus-visible:after:truncate focus-visible:after:rounded-md focus-visible:after:bg-ink focus-visible:after:px-2.5 focus-visible:after:py-1 focus-visible:after:text-xs focus-visible:after:text-white focus-visible:after:content-[attr(title)]';

interface ExternalLinkProps extends ComponentProps<'a'> {
  /** The words of the link, where they could name another address. */
  words?: string;
}

/**
 * A link in a message. It leaves the application, and neither the page nor the row around it hears of the press. Where it
 * leads is told to anyone who points at it or comes to it by a key, and beside words that say something else.
 */
export function ExternalLink({ href = '', words = '', children, ...rest }: ExternalLinkProps) {
  const hidden = hiddenTarget(words, href);
  return (
    <a
      className={cn(
        'text-brand underline decoration-brand-line underline-offset-2 hover:decoration-brand',
        TITLE_ON_FOCUS,
      )}
      title={href && plainAddress(href)}
      {...rest}
      href={href}
      onClick={(event) => {
        event.preventDefault();
        event.stopPropagation();
        if (href) void openExternalLink(href);
      }}
    >
      {children}
      {hidden && <span className="text-danger-ink"> ({hidden})</span>}
    </a>
  );
}
