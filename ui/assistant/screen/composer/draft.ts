import type { AssistantAttachment, AssistantMessage } from '../../core/types';
import { readAttachments } from './attachments';

/** What the employee is writing. It waits here while another chat or screen is open. */
export interface AssistantDraft {
  text: string;
  pasted: string[];
  files: File[];
}
export const NO_DRAFT: AssistantDraft = { text: '', pasted: [], files: [] };

/** Puts what was written first before what has been written since. */
export const joinDrafts = (first: AssistantDraft, since: AssistantDraft): AssistantDraft => ({
  text: [first.text, since.text].filter(Boolean).join('\n\n'),
  pasted: [...first.pasted, ...since.pasted],
  files: [...first.files, ...since.files],
});

export interface WrittenMessage extends Pick<AssistantMessage, 'ownWords'> {
  text: string;
  attachments: AssistantAttachment[];
  /** What is wrong with its files. The rest is sent all the same. */
  note: string;
}

export async function messageOf({ text, pasted, files }: AssistantDraft): Promise<WrittenMessage> {
  const { attachments, errors } = await readAttachments(files);
  const typed = text.trim();
  const written = [typed, ...pasted].filter(Boolean).join('\n\n');
  const what = attachments.length === 1 ? 'this file' : 'these files';
  const asked = attachments.length > 0 ? `Please take a look at ${what}.` : '';
  const message = { text: written || asked, attachments, note: errors.join('\n') };
  // What was pasted beside a request is what the request is about.
  const ownWords = typed || written;
  return ownWords === message.text ? message : { ...message, ownWords };
}
