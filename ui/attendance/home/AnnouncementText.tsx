/*
 * Turns an announcement's HTML into React elements. The HTML is sanitized, parsed into a document
 * apart from the page, and rebuilt node by node, so links become `OutsideLink` and loose text can
 * be searched for addresses.
 */
import { createElement, type ReactNode, useMemo } from 'react';
import { cn } from '../../core/controls';
import { sanitizeSummaryHtml } from '../../core/rich-text/sanitize';
import { AutolinkedText, OutsideLink } from './AutolinkedText';

function shown(node: ChildNode, index: number): ReactNode {
  if (!(node instanceof HTMLElement)) return <AutolinkedText key={index} text={node.textContent ?? ''} />;
  // Returned without children, since React throws when a `br` is given any, even an empty list.
  if (node.localName === 'br') return <br key={index} />;
  if (node.localName === 'a') {
    return (
      <OutsideLink key={index} href={node.getAttribute('href') ?? ''}>
        {node.textContent}
      </OutsideLink>
    );
  }
  // Keeps the first number of an ordered list. A paragraph, for one, has no `start`, and React
  // leaves out an undefined attribute.
  const { start } = node as HTMLOListElement;
  return createElement(node.localName, { key: index, start }, [...node.childNodes].map(shown));
}

/** An announcement's HTML with its paragraphs, lists and links. Addresses that are only written out lead there too. */
export function AnnouncementText({ html }: { html: string }) {
  const nodes = useMemo(() => {
    const { body } = new DOMParser().parseFromString(sanitizeSummaryHtml(html), 'text/html');
    return [...body.childNodes];
  }, [html]);
  // Without elements, the line breaks are the only structure, as in "In the\nkitchen", so they are
  // kept.
  const isPlain = nodes.every((node) => node.nodeType === Node.TEXT_NODE);
  return (
    <div
      className={cn(
        'mt-1 space-y-2 text-base text-quiet wrap-anywhere [&_ol]:list-decimal [&_ol]:pl-5 [&_ul]:list-disc [&_ul]:pl-5',
        isPlain && 'whitespace-pre-wrap',
      )}
    >
      {nodes.map(shown)}
    </div>
  );
}
