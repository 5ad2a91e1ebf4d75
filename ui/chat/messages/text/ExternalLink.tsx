import type { ComponentProps } from 'react';
import { openLink } from '../../../core/window/links';

/** Opens what a message names as an address: people leave out how it begins. */
export function openExternalLink(address: string): Promise<void> {
  return openLink(/^(https?:\/\/|mailto:)/i.test(address) ? address : `https://${address}`);
}

/** A link in a message. It leaves the application, and neither the page nor the row around it hears of the press. */
export function ExternalLink({ href = '', ...rest }: ComponentProps<'a'>) {
  return (
    <a
      className="text-brand underline decoration-brand-line underline-offset-2 hover:decoration-brand"
      {...rest}
      href={href}
      onClick={(event) => {
        event.preventDefault();
        event.stopPropagation();
        if (href) void openExternalLink(href);
      }}
    />
  );
}
