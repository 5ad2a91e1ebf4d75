import { type AiApiError, aiErrorMessage } from '../backend/client';

/** Where the code is in the text alone. */
export const codeIn = (message = ''): string | undefined => /"code"\s*:\s*"(ai_[^"]+)"/.exec(message)?.[1];

/** Faults of a program, this one or the server's, whose words are for its makers. */
const PROGRAM_FAULT = /\b(?:Syntax|Type|Range|Reference)Error\b|\bin JSON\b/;

/** What the employee is told of whatever failed with the assistant's server. */
export function describeAssistantError(error: unknown): string {
  const { name = '', status = 0, code, message = '' } = (error ?? {}) as Partial<AiApiError>;
  const known = aiErrorMessage(codeIn(message) ?? code, status);
  if (known) return known;
  if (status === 401) return 'Your session has expired. Sign in again.';
  if (status >= 500) return "Couldn't reach Rivive AI. Try again.";
  if (/connection error|network|fetch|ECONN|ENOTFOUND/i.test(message))
    return "Couldn't reach Rivive AI. Check your internet connection and try again.";
  if (status === 403 || status === 404) return "Rivive AI isn't available right now. Ask your administrator.";
  if (status === 400 && /context|too long|maximum/i.test(message))
    return 'This conversation or attachment is too large for the model. Start a new chat or attach less.';
  if (status === 400 && /image|file|pdf/i.test(message))
    return "Rivive couldn't read one of the attachments.";
  if (/timeout|timed out/i.test(message)) return 'The request timed out. Try again, or switch to Fast mode.';
  // So is what the model finds wrong with a request.
  const isForMakers = status === 400 || PROGRAM_FAULT.test(`${name} ${message}`);
  return (!isForMakers && message) || 'Something went wrong. Please try again.';
}
