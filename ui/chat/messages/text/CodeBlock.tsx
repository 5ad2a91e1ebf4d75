/*
 * Draws a block of code under a head that shows its language and a button for copying. The source
 * goes through highlightCode, and renderPiece turns the pieces into coloured spans or bare strings
 * inside one pre. The button copies the raw codeText, not the coloured pieces. DiagramBlock builds
 * its own head and source view from the same classes and HeadButton.
 */
import { Copy } from 'lucide-react';
import { type ComponentProps, createElement } from 'react';
import { cn, useCopy } from '../../../core/controls';
import { type CodePiece, highlightCode } from './highlight';

/** The outline of what is wider than a text; in a narrow column it takes all there is. */
export const framed = (fullWidth = false): string =>
  cn('mt-2 w-full rounded-lg border border-line', !fullWidth && 'max-w-160');

export const CODE = 'px-3 py-2.5 font-mono text-xs leading-5';
export const CODE_HEAD =
  'flex h-7.5 items-center gap-1 border-b border-line bg-sunken pr-1 pl-3 text-2xs text-faint select-none';

/** A small button in the head of a block. */
export function HeadButton({ onClick, ...rest }: ComponentProps<'button'>) {
  return (
    <button
      type="button"
      className="inline-flex h-6 items-center gap-1.5 rounded-sm px-2 text-quiet transition-colors hover:bg-black/5 hover:text-ink"
      {...rest}
      onClick={(event) => {
        // Stopped before the caller's handler runs, so that a clickable parent doesn't take a
        // press on the button as its own.
        event.stopPropagation();
        onClick?.(event);
      }}
    />
  );
}

const COLOURS = { comment: 'text-faint', keyword: 'text-brand' };

/**
 * Pieces carry no key: CodeBlock spreads them into createElement as separate children, and React
 * asks for keys only in arrays.
 */
const renderPiece = ({ text, kind }: CodePiece) =>
  kind ? <span className={COLOURS[kind]}>{text}</span> : text;

interface CodeBlockProps {
  /** The word after the fence, or empty. */
  lang: string;
  codeText: string;
  fullWidth?: boolean;
}

export function CodeBlock({ lang, codeText, fullWidth }: CodeBlockProps) {
  const { isCopied, copy } = useCopy(codeText);
  return (
    <figure className={cn(framed(fullWidth), 'overflow-hidden')}>
      <figcaption className={CODE_HEAD}>
        <span className="flex-1 uppercase">{lang || 'code'}</span>
        <HeadButton title={isCopied ? 'Copied to clipboard' : 'Copy code'} onClick={copy}>
          <Copy className="size-3" />
          {isCopied ? 'Copied!' : 'Copy'}
        </HeadButton>
      </figcaption>
      {createElement(
        'pre',
        { className: cn(CODE, 'overflow-x-auto') },
        ...highlightCode(codeText, lang).map(renderPiece),
      )}
    </figure>
  );
}
