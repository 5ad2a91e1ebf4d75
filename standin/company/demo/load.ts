/** A company in which much is said: many conversations of Ines, with thousands of messages. */
import { chances, pick } from '../chance';
import type { Records } from '../records';
import { minutesAfter } from '../time';
import { newChannel } from './channels';
import { newMessage } from './messages';
import { newEmployee, newPerson } from './people';
import { LONDON, TARNFIELD } from './workspaces';

const INES = 101;
const DAYS = 30;

const firstNames = ['Ada', 'Bruno', 'Carmen', 'Dilan', 'Elif', 'Farid', 'Gesa', 'Hugo', 'Ida', 'Jonas'];
const lastNames = ['Arden', 'Brook', 'Croft', 'Dale', 'Eskdale', 'Fell', 'Garth', 'Holme', 'Ings', 'Keld'];
const subjects = [
  'pumps',
  'posts',
  'radios',
  'alerts',
  'maps',
  'permits',
  'spares',
  'levels',
  'ice',
  'boats',
];

export interface Load {
  /** Half of them channels, half of them new colleagues. */
  conversations: number;
  /**
   * Messages in all, not for each conversation; they are dealt out to the conversations in turn.
   */
  messages: number;
  seed: string;
}

/** Where Ines and one colleague write: a channel of its own, or between the two. */
function openConversation(
  records: Records,
  now: Date,
  index: number,
): { partner: number; group: number | null } {
  // Odd indexes become channels with an existing colleague, even ones new colleagues who write to
  // Ines directly.
  if (index % 2) {
    const id = ++records.lastId;
    // Index 13 gives alerts-2. The last digit picks the subject and the tens the number, so no two
    // channels made in one run share a name.
    const name = `${subjects[index % 10]}-${Math.floor(index / 10) + 1}`;
    // Goes round the employees 102 to 112, who must exist in the records; index 13 gives 104.
    const partner = 102 + (index % 11);
    records.channels.push(newChannel(id, name, partner, [INES, partner]));
    return { partner, group: id };
  }
  // The index is even here, so its half is a whole number: 26 gives Dilan Brook. Names repeat from
  // index 200 on, but the address contains the person's id and stays distinct.
  const name = `${firstNames[(index / 2) % 10]} ${lastNames[Math.floor(index / 20) % 10]}`;
  const person = ++records.lastId;
  const partner = ++records.lastId;
  records.people.push(newPerson(person, name, `colleague.${person}@tarnfield.com`, ''));
  records.employees.push(
    newEmployee(now, TARNFIELD, LONDON, {
      id: partner,
      person,
      department: 'Field crew',
      designation: 'Field engineer',
      presence: index % 3 ? 'offline' : 'online',
    }),
  );
  return { partner, group: null };
}

/** Adds them to what is there. In one conversation of three Ines has not read the last message. */
export function fill(records: Records, now: Date, { conversations, messages, seed }: Load): void {
  // Samples are taken before anything is added, and filter makes a new array, so the loop never
  // picks from its own output. Texts with an @ are left out because they may mention someone who
  // is not in the conversation.
  const said = records.messages.filter(({ text, forwarded }) => text && !text.includes('@') && !forwarded);
  const places = Array.from({ length: conversations }, (_, index) => openConversation(records, now, index));
  // As the messages go round the conversations, the last round holds the final message of each.
  // With 6 conversations and 20 messages it starts at 14, and the messages 15 and 18 are the
  // unread ones, in the conversations 3 and 0.
  const last = Math.max(0, messages - conversations);
  for (let index = 0; index < messages; index++) {
    const place = places[index % places.length];
    const sample = pick(said, `${seed} ${index}`);
    // Without conversations the remainder is NaN and no place is found; the filling then ends
    // quietly with no message added.
    if (!place || !sample) return;
    const { partner, group } = place;
    const [side] = chances(`${seed} side ${index}`);
    const isNews = index >= last && (index % places.length) % 3 === 0;
    // An unread message must come from the partner, since Ines cannot have her own left to read.
    const sender = isNews || side < 0.5 ? partner : INES;
    const receiver = sender === INES ? partner : INES;
    // Spreads the messages evenly from exactly 30 days ago up to shortly before now, oldest first.
    // With 1000 messages they are 43.2 minutes apart, and the last is that far back.
    const at = minutesAfter(now, (-DAYS * 24 * 60 * (messages - index)) / messages);
    const { text, type, attachments } = sample;
    const readers = new Map([[receiver, isNews ? null : at]]);
    records.messages.push(
      newMessage({
        id: ++records.lastId,
        sender,
        receiver: group ? null : receiver,
        group,
        text,
        type,
        attachments,
        at,
        readers,
      }),
    );
  }
}
