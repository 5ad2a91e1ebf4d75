import { type ReactNode, useMemo } from 'react';
import { splitLinks } from '../../core/text';
import { openClickedLink } from '../../core/window/links';

export function OutsideLink({ href, children }: { href: string; children: ReactNode }) {
  return (
    <a
      href={href}
      target="_blank"
      rel="noopener noreferrer"
      className="text-brand underline underline-offset-2"
      onClick={openClickedLink}
    >
      {children}
    </a>
  );
}

/** A text in which written-out web and mail addresses are links. */
export function AutolinkedText({ text }: { text: string }) {
  const pieces = useMemo(() => splitLinks(text), [text]);
  return pieces.map(({ text, href }, index) =>
    href ? (
      // biome-ignore lint/suspicious/noArrayIndexKey: the pieces of a text never change places
      <OutsideLink key={index} href={href}>
        {text}
      </OutsideLink>
    ) : (
      text
    ),
  );
}
