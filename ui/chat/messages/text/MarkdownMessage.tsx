import { memo, type ReactNode } from 'react';
import { ErrorBoundary } from '../../../core/boundaries/ErrorBoundary';
import { useProfileCacheVersion } from '../../../core/images';
import { joinPieces } from '../../../core/text/pieces';
import { renderWithMentions } from './MentionText';
import { looksLikeMarkdown, parseAnswer, parseMarkdown } from './markdown';
import { BLOCKS, growingBlocks, type MarkdownView, renderBlocks, TEXT } from './markdown-views';

/** The views of a message text. */
export function renderMessage(text: string, view: MarkdownView): ReactNode {
  if (!view.codeFullWidth && !looksLikeMarkdown(text))
    return <p className={TEXT}>{renderWithMentions(text, view)}</p>;
  return view.codeFullWidth ? (
    <div className={BLOCKS}>{joinPieces(growingBlocks(parseAnswer(text), view))}</div>
  ) : (
    joinPieces(renderBlocks(parseMarkdown(text), view))
  );
}

interface MarkdownMessageProps extends MarkdownView {
  text: string;
}

function Formatted({ text, ...view }: MarkdownMessageProps) {
  // Names and pictures of people may come later than the text.
  useProfileCacheVersion();
  return renderMessage(text, view);
}

/**
 * A message as its writer formatted it, in the size of the text around it. Should that fail, it is shown as it was
 * written.
 */
export const MarkdownMessage = memo(function MarkdownMessage(props: MarkdownMessageProps) {
  return (
    <ErrorBoundary resetOn={props.text} drawFallback={() => <p className={TEXT}>{props.text}</p>}>
      <Formatted {...props} />
    </ErrorBoundary>
  );
});
