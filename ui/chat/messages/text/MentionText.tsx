/*
 * Turns message text into React nodes in which mentions, links and emoji are drawn. A cheap test
 * lets plain text through as the string it is; other text is split at its web addresses, and the
 * parts between them are searched for mentions. What lies between the mentions goes to the emoji
 * renderer last, so an "@" inside an address makes no chip.
 */
import type { ReactNode } from 'react';
import { cn } from '../../../core/controls';
import { renderEmojiText } from '../../../core/emoji/emoji-images';
import { useProfileCacheVersion } from '../../../core/images';
import { splitLinks, WEB_ADDRESSES } from '../../../core/text';
import { joinPieces } from '../../../core/text/pieces';
import { ExternalLink } from './ExternalLink';
import { findMentions, type Mention } from './mentions';
import type { MentionContext, MentionTarget } from './people';

/** What a text needs so that its mentions can be drawn. */
export interface MessageContext extends MentionContext {
  onMentionClick?(person: MentionTarget): void;
}

const ANYTHING_TO_DRAW = /[@:]|www\.|\p{ExtPict}|\p{RI}|\u20E3/iu;

function MentionChip({ mention, onClick }: { mention: Mention; onClick?: (person: MentionTarget) => void }) {
  const { label, target, isForReader } = mention;
  const classes = cn(
    'rounded-sm px-0.5 font-medium text-brand',
    isForReader ? 'bg-brand-tint' : '-mx-0.5',
    target && onClick && 'hover:bg-brand-tint',
  );
  // An empty email falls back to the name as well.
  const title = target && (target.email || target.name);
  if (!target || !onClick)
    return (
      <span className={classes} title={title}>
        {label}
      </span>
    );
  return (
    <button
      type="button"
      className={classes}
      title={title}
      onClick={(event) => {
        // Handlers on the elements around the chip do not get this click.
        event.stopPropagation();
        onClick(target);
      }}
    >
      {label}
    </button>
  );
}

/** The pieces of a text that holds no address. */
function renderMentions(text: string, context: MessageContext): ReactNode[] {
  const pieces: ReactNode[] = [];
  let end = 0;
  for (const mention of findMentions(text, context)) {
    pieces.push(...renderEmojiText(text.slice(end, mention.start)));
    pieces.push(<MentionChip mention={mention} onClick={context.onMentionClick} />);
    end = mention.end;
  }
  return [...pieces, ...renderEmojiText(text.slice(end))];
}

/** A piece of message text with its mentions, links and emoji. */
export function renderWithMentions(text: string, context: MessageContext): ReactNode {
  if (!ANYTHING_TO_DRAW.test(text)) return text;
  const pieces: ReactNode[] = [];
  for (const { text: words, href } of splitLinks(text, WEB_ADDRESSES))
    if (href)
      pieces.push(
        <ExternalLink href={words} words={words}>
          {words}
        </ExternalLink>,
      );
    else pieces.push(...renderMentions(words, context));
  return joinPieces(pieces);
}

interface MentionTextProps extends MessageContext {
  text: string;
  className?: string;
}

/** A line of message text, such as a preview. */
export function MentionText({ text, className, ...context }: MentionTextProps) {
  // Names and pictures of people may come later than the text.
  useProfileCacheVersion();
  return <span className={className}>{renderWithMentions(text, context)}</span>;
}
