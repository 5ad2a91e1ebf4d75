/*
 * Has the model write out a PDF as text: the file is checked for its size, read into a data URL
 * and sent along in a single request. Each failure on the way is thrown as an error, and an empty
 * transcription counts as one too.
 */
import { isServerMode, newTurnId } from '../../backend/client';
import { describeAssistantError } from '../describe-error';
import { connectionError, createChatModel } from '../model';
import { currentScope } from '../scope';

const MAX_PDF_BYTES = 20 * 1024 * 1024;
const INSTRUCTIONS =
  "Transcribe the text of this PDF as plain text with markdown headings, lists and tables where the document has them. Keep the wording exactly; don't summarise, comment or add anything. Skip page numbers, headers and footers that repeat on every page.";

const readAsDataUrl = (file: File): Promise<string> =>
  new Promise((done, fail) => {
    const reader = new FileReader();
    reader.onload = () => done(String(reader.result));
    reader.onerror = () => fail(new Error(`${file.name} couldn't be read.`));
    reader.readAsDataURL(file);
  });

/** The text of a PDF, as the model reads it. */
export async function transcribePdfForKnowledge(file: File): Promise<string> {
  // Checked before reading, as the whole file is held in memory as base64, which is a third
  // larger.
  if (file.size > MAX_PDF_BYTES) throw new Error(`${file.name} is larger than 20 MB.`);
  const { signal } = currentScope();
  const file_data = await readAsDataUrl(file);
  // Reading takes time, and the signal is that of the scope in which it began, so nothing is sent
  // after that scope has ended.
  signal.throwIfAborted();
  if (!(await isServerMode())) throw connectionError();
  const ai = { turnId: newTurnId(), feature: 'knowledge_import' } as const;
  const model = createChatModel('minimal', 32_000, { summary: false, ai });
  const answer = model.answer([
    { role: 'system', content: INSTRUCTIONS },
    {
      role: 'user',
      content: [
        { type: 'input_text', text: 'Transcribe this document.' },
        { type: 'input_file', filename: file.name, file_data },
      ],
    },
  ]);
  // Only a failure of the model is reworded here; those of reading the file pass as they are.
  const { text } = await answer.catch((error) => {
    throw new Error(describeAssistantError(error));
  });
  if (!text.trim()) throw new Error(`No text could be read from ${file.name}.`);
  return text.trim();
}
