import { sleep } from '../../core/request';
import { taskService } from '../../tasks';
import { answers } from './answers';

const MENTION = /@(\d+)\b/g;

/** A notice without names is better than one that comes late. */
const PATIENCE_MS = 2000;

async function namesOfColleagues(): Promise<Map<string, string | undefined>> {
  const asked = taskService.getCompanyEmployees({ silent: true });
  const answer = await Promise.race([asked.catch(() => undefined), sleep(PATIENCE_MS)]);
  return new Map(answer?.data?.map(({ id, employee_id, name }) => [String(id ?? employee_id), name]));
}

/** What somebody wrote, with the names of those it mentions and its emoji in letters. */
export async function toReadable(text: string): Promise<string> {
  const names = text.match(MENTION) ? await namesOfColleagues() : undefined;
  const named = text.replace(MENTION, (mention, id) => (names?.get(id) ? `@${names.get(id)}` : mention));
  return answers.encodeCustomEmojiShortcodes(named);
}
