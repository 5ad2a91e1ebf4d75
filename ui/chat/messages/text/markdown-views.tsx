import type { MarkedToken, Token, Tokens } from 'marked';
import { createElement, memo, type ReactNode } from 'react';
import { CheckMark, cn } from '../../../core/controls';
import { useProfileCacheVersion } from '../../../core/images';
import { joinPieces } from '../../../core/text/pieces';
import { shown } from '../../../core/text/plain-signs';
import { CodeBlock, framed } from './CodeBlock';
import { DiagramBlock } from './DiagramBlock';
import { ExternalLink } from './ExternalLink';
import { type MessageContext, renderWithMentions } from './MentionText';
import { markdownNodeText, ownNumbers } from './markdown';

export interface MarkdownView extends MessageContext {
  /** Code and tables take the whole width: the text was written as Markdown and not in a chat. */
  codeFullWidth?: boolean;
}

/** Each line runs in the direction of its own script, as in the field where it was written. */
const OWN_DIRECTION = '[unicode-bidi:plaintext]';
/** A line of text is no wider than the eye follows. */
export const TEXT = `max-w-190 wrap-anywhere whitespace-pre-wrap ${OWN_DIRECTION}`;
/** The blocks of a text written as Markdown stand at one distance, however many empty lines part them. */
export const BLOCKS = '*:my-0 [&>*+*]:mt-3';
const BULLETS = ['list-disc', 'list-[circle]', 'list-[square]'];
const NUMBERS = ['list-decimal', 'list-[lower-alpha]'];
/** Characters up to which the text of a table's cell stays on one line. */
const SHORT_CELL = 28;

/** An element with the spans of its text. */
const spans = (
  tag: string,
  className: string | undefined,
  tokens: readonly Token[],
  view: MarkdownView | null,
) => createElement(tag, { className }, ...tokens.map((token) => renderSpan(token as MarkedToken, view)));

const InlineCode = ({ children }: { children: string }) => (
  <code className="rounded-sm bg-ground px-1 py-0.5 font-mono text-[0.85em]">{children}</code>
);

/** A picture is drawn as a link to it. The text of a link names nobody. */
function renderLink({ href, text, tokens, ...token }: Tokens.Link | Tokens.Image): ReactNode {
  const isAddress = 'autolink' in token && !href.startsWith('mailto:');
  return (
    <ExternalLink href={shown(isAddress ? text : href)} words={shown(markdownNodeText({ text, tokens }))}>
      {text ? joinPieces(tokens.map((part) => renderSpan(part as MarkedToken, null))) : href}
    </ExternalLink>
  );
}

/** Without a view, mentions, links and emoji are left as text. */
function renderSpan(token: MarkedToken, view: MarkdownView | null): ReactNode {
  switch (token.type) {
    case 'strong':
      return spans('strong', 'font-semibold', token.tokens, view);
    case 'em':
      return spans('em', undefined, token.tokens, view);
    case 'del':
      return spans('s', undefined, token.tokens, view);
    case 'codespan':
      return <InlineCode>{shown(token.text)}</InlineCode>;
    case 'link':
    case 'image':
      return renderLink(token);
    // Nobody who writes in a chat means to hide a backslash.
    case 'escape':
      return view?.codeFullWidth ? token.text : token.raw;
    case 'br':
      return (
        <>
          {!view?.codeFullWidth && token.raw.startsWith('\\') && '\\'}
          <br />
        </>
      );
    default:
      return view ? renderWithMentions(shown(token.raw), view) : shown(token.raw);
  }
}

function renderCode({ lang = '', raw, ...token }: Tokens.Code, { codeFullWidth }: MarkdownView): ReactNode {
  const text = shown(token.text);
  if (!text.trim()) return null;
  if (!lang && !text.includes('\n'))
    return (
      <p className={TEXT}>
        <InlineCode>{text}</InlineCode>
      </p>
    );
  const code = <CodeBlock lang={lang} codeText={text} fullWidth={codeFullWidth} />;
  // What the assistant has not written to its end is no diagram yet.
  const isGrowing = codeFullWidth && !raw.slice(3).trimEnd().endsWith('```');
  return lang.toLowerCase() === 'mermaid' && !isGrowing ? <DiagramBlock code={text} raw={code} /> : code;
}

function renderList(list: Tokens.List, view: MarkdownView, depth: number): ReactNode {
  const { ordered, start, items } = list;
  const marks = ordered ? NUMBERS : BULLETS;
  const className = cn(
    TEXT,
    'my-1 space-y-1 pl-5 marker:text-faint',
    marks[Math.min(depth, marks.length - 1)],
  );
  // Each digit of the highest number takes its place.
  const digits = ordered ? String(Number(start || 1) + items.length - 1).length : 1;
  const numbers = ownNumbers(list);
  let number = Number(start === '' ? 1 : start) - 1;
  const entries = items.map((item, index) => {
    number = numbers[index] ?? number + 1;
    return createElement(
      'li',
      {
        className: cn(
          'pl-1',
          OWN_DIRECTION,
          item.task && !ordered && 'list-none',
          view.codeFullWidth && '[&>p+p]:mt-2',
        ),
        // Whoever copies some of them copies their numbers.
        value: ordered ? number : undefined,
      },
      ...renderBlocks(item.tokens, view, depth + 1),
    );
  });
  return createElement(
    ordered ? 'ol' : 'ul',
    {
      className,
      start: start === '' ? undefined : start,
      style: digits > 1 ? { paddingLeft: `${digits + 1}ch` } : undefined,
    },
    ...entries,
  );
}

function renderRow(cells: readonly Tokens.TableCell[], view: MarkdownView): ReactNode {
  const row = cells.map((cell) => {
    const className = cn(
      'px-3 py-2',
      OWN_DIRECTION,
      cell.header && 'font-semibold',
      (cell.header || markdownNodeText(cell).length <= SHORT_CELL) && 'whitespace-nowrap',
      cell.align === 'center' && 'text-center',
      cell.align === 'right' && 'text-right tabular-nums',
    );
    return spans(cell.header ? 'th' : 'td', className, cell.tokens, view);
  });
  return createElement('tr', null, ...row);
}

function renderTable({ header, rows }: Tokens.Table, view: MarkdownView): ReactNode {
  return (
    <div className={cn(framed(view.codeFullWidth), 'overflow-x-auto')}>
      <table className="w-full text-left text-sm">
        <thead className="border-b border-line bg-sunken">{renderRow(header, view)}</thead>
        {createElement(
          'tbody',
          { className: 'divide-y divide-line align-top' },
          ...rows.map((row) => renderRow(row, view)),
        )}
      </table>
    </div>
  );
}

function renderBlock(token: MarkedToken, view: MarkdownView, depth: number): ReactNode {
  switch (token.type) {
    case 'heading': {
      const size = token.depth < 3 ? 'mt-2 mb-0.5 text-md xl:text-lg' : 'mt-1';
      return spans('p', `font-semibold wrap-anywhere ${OWN_DIRECTION} ${size}`, token.tokens, view);
    }
    case 'code':
      return renderCode(token, view);
    case 'list':
      return renderList(token, view, depth);
    case 'table':
      return renderTable(token, view);
    case 'blockquote':
      return createElement(
        'blockquote',
        { className: cn('my-1 border-l-2 border-edge pl-3 text-quiet', view.codeFullWidth && BLOCKS) },
        ...renderBlocks(token.tokens, view, depth),
      );
    case 'hr':
      return <hr className="my-2 max-w-190 border-line" />;
    case 'checkbox':
      return (
        <span className="mr-1 -ml-5 inline-block align-[-3px] [ol>li>&]:ml-0">
          <CheckMark checked={token.checked} />
          {/* Whoever copies the entry, or hears it, would lose the tick. */}
          <span className="sr-only whitespace-pre">{token.checked ? '[x] ' : '[ ] '}</span>
        </span>
      );
    case 'paragraph':
      return spans('p', TEXT, token.tokens, view);
    default:
      // The text of a list's entry.
      return joinPieces(
        ('tokens' in token && token.tokens ? token.tokens : [token]).map((part) =>
          renderSpan(part as MarkedToken, view),
        ),
      );
  }
}

/** The views of a parsed text. Functions draw them: a component for each piece would cost more than the parsing. */
export function renderBlocks(tokens: readonly Token[], view: MarkdownView, depth = 0): ReactNode[] {
  return tokens.map((token, index) => {
    if (token.type !== 'space') return renderBlock(token as MarkedToken, view, depth);
    // Empty lines are meant between paragraphs; all other blocks keep their distance by themselves.
    const isMeant = tokens[index - 1]?.type === 'paragraph' && tokens[index + 1]?.type === 'paragraph';
    return isMeant && !view.codeFullWidth && <p className={TEXT}>{token.raw.slice(1)}</p>;
  });
}

interface BlockProps {
  token: Token;
  view: MarkdownView;
}

/** One block of a long text that grows: as long as it says the same, it is drawn once. */
const Block = memo(
  function Block({ token, view }: BlockProps) {
    useProfileCacheVersion();
    return renderBlock(token as MarkedToken, view, 0);
  },
  (before, now) => before.token.raw === now.token.raw,
);

/** The views of a text that is written piece by piece. */
export const growingBlocks = (tokens: readonly Token[], view: MarkdownView): ReactNode[] =>
  tokens.map((token) => token.type !== 'space' && <Block token={token} view={view} />);
