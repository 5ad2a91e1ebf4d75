/** Writes Word and PDF files beside the page, which would stand still for as long as a large one takes. */
import type { AssistantDocument } from '../core/types';
import { buildDocx } from './docx';
import { buildPdf } from './pdf';

addEventListener('message', ({ data }: MessageEvent<AssistantDocument>) => {
  const written = data.format === 'pdf' ? buildPdf(data) : buildDocx(data);
  // An error that is reported here reaches the page.
  written.then((file) => postMessage(file), reportError);
});
