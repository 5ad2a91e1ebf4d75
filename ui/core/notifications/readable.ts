import { getCompanyEmployees } from '../people';
import { sleep } from '../request';
import { isolated } from '../text';
import { withMentionNames } from '../text/mentions';

/** A notice without names is better than one that comes late. */
const PATIENCE_MS = 2000;

async function namesOfColleagues(): Promise<Map<string, string>> {
  const asked = getCompanyEmployees({ silent: true });
  const answer = await Promise.race([asked.catch(() => undefined), sleep(PATIENCE_MS)]);
  return new Map(answer?.map(({ id, name }) => [String(id), isolated(name)]));
}

/** Puts the names of custom emoji in their place: a notice of the system cannot show their pictures. */
export async function emojiInLetters(text: string, customEmoji?: string | null): Promise<string> {
  try {
    const { encodeCustomEmojiShortcodes, findCustomEmoji } = await import('../emoji/custom');
    const known = customEmoji && findCustomEmoji(customEmoji);
    return known ? `:${known.name}:` : encodeCustomEmojiShortcodes(text);
  } catch {
    return text;
  }
}

/** What somebody wrote, with the names of those it mentions and its custom emoji in letters. */
export async function toReadable(text: string): Promise<string> {
  const names = /@\d/.test(text) ? await namesOfColleagues() : undefined;
  return emojiInLetters(withMentionNames(text, (id) => names?.get(id)));
}
