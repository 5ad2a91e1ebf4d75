/** Messages as the model reads them, and how much of it they take. */
import type { ContentPart } from '../model';
import type { AssistantAttachment, AssistantMessage } from '../types';

export type HistoryMessage = Pick<
  AssistantMessage,
  'role' | 'content' | 'ownWords' | 'attachments' | 'tools'
>;

/**
 * The same for every picture, whatever its size.
 */
const IMAGE_TOKENS = 1000;
/**
 * Holds for PDFs below 3,000,000 bytes: one of 1 MB would come to 500 by its size, but is counted
 * as 1500.
 */
const LEAST_PDF_TOKENS = 1500;
const PDF_BYTES_PER_TOKEN = 2000;
/** For the sentence that a file cannot be seen any more. */
const GONE_TOKENS = 10;
const MESSAGE_TOKENS = 4;

/**
 * Gives a text file in full, nothing for a file that buildUserContent sends as a part of its own,
 * and otherwise a note that it is gone. Double quotes in a file's name would end the attribute
 * early, so they become single ones.
 */
function writtenOut({ kind, name, text = '', dataUrl }: AssistantAttachment, isCurrent: boolean): string {
  if (kind === 'text') return `<file name="${name.replaceAll('"', "'")}">\n${text}\n</file>`;
  if (isCurrent && dataUrl) return '';
  return `[${kind === 'pdf' ? 'PDF' : 'Image'} "${name}" was attached to this message earlier and is no longer visible to you.]`;
}

/** Images and PDFs are seen only with the message that is being answered. */
export function buildUserContent(
  text: string,
  attachments: readonly AssistantAttachment[] = [],
  isCurrent = false,
): string | ContentPart[] {
  const written = [text, ...attachments.map((one) => writtenOut(one, isCurrent))]
    .filter(Boolean)
    .join('\n\n');
  const files = attachments.flatMap(({ kind, name, dataUrl }): ContentPart[] => {
    // The counterpart of the check in writtenOut: a picture or PDF is either sent or mentioned in
    // a note, never both.
    if (!isCurrent || !dataUrl || kind === 'text') return [];
    return kind === 'image'
      ? [{ type: 'input_image', image_url: dataUrl, detail: 'auto' }]
      : [{ type: 'input_file', filename: name, file_data: dataUrl }];
  });
  if (files.length === 0) return written;
  return [{ type: 'input_text', text: written || '(See the attached files.)' }, ...files];
}

/**
 * Four characters count as one token, rounded up: "Notes" makes 2, an empty text 0.
 */
export const estimateTokens = (text: string): number => Math.ceil(text.length / 4);

const sum = (numbers: readonly number[]) => numbers.reduce((total, number) => total + number, 0);

export const attachmentTokenEstimate = (
  attachments: readonly AssistantAttachment[] = [],
  isCurrent = false,
): number =>
  sum(
    attachments.map(({ kind, text = '', size }) => {
      // Text files cost the same in old messages, since they are written out there again.
      if (kind === 'text') return estimateTokens(text);
      if (!isCurrent) return GONE_TOKENS;
      return kind === 'image'
        ? IMAGE_TOKENS
        : Math.max(LEAST_PDF_TOKENS, Math.round(size / PDF_BYTES_PER_TOKEN));
    }),
  );

export const historyTokenEstimate = (messages: readonly HistoryMessage[]): number =>
  sum(
    messages.map(
      ({ content, attachments }) =>
        estimateTokens(content) + attachmentTokenEstimate(attachments) + MESSAGE_TOKENS,
    ),
  );

/** The newest messages that fit. A question goes with its answer. */
export function trimHistory(
  history: readonly HistoryMessage[],
  budget: number,
): { kept: HistoryMessage[]; dropped: number } {
  let dropped = 0;
  let estimate = historyTokenEstimate(history);
  while (dropped < history.length && estimate > budget) {
    // Three messages of 5 tokens each, against a budget of 14: the question and its answer go
    // together, and 5 remain. A message that no answer follows goes alone.
    const end = dropped + (history[dropped + 1]?.role === 'assistant' ? 2 : 1);
    estimate -= historyTokenEstimate(history.slice(dropped, end));
    dropped = end;
  }
  return { kept: history.slice(dropped), dropped };
}
