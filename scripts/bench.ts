/** Prints each measurement beside its limit; names on the command line choose among them. */
import { answer } from '../bench/answer';
import { chatPage } from '../bench/chat-page';
import { chats } from '../bench/chats';
import { checkedIn } from '../bench/checked-in';
import { firstPresses } from '../bench/first-presses';
import { messages } from '../bench/messages';
import { readingBack } from '../bench/reading-back';
import { screenshots } from '../bench/screenshots';
import { scriptSize } from '../bench/script-size';
import { startUp } from '../bench/start-up';
import { taskList } from '../bench/task-list';
import { build } from './build';
import { prepareShell, prepareTools } from './shell';

/**
 * The keys double as the names accepted on the command line, and the benches run one after another
 * in the order written here.
 */
const BENCHES = {
  scriptSize,
  startUp,
  firstPresses,
  screenshots,
  checkedIn,
  chats,
  messages,
  chatPage,
  readingBack,
  taskList,
  answer,
};

prepareShell();
prepareTools();
await build();

const chosen = process.argv.slice(2);
for (const [name, bench] of Object.entries(BENCHES)) {
  // With no names given, nothing is skipped and the whole table runs.
  if (chosen.length > 0 && !chosen.includes(name)) continue;
  for (const { name: what, value, limit, unit = '×' } of await bench()) {
    // A value that equals its limit still passes.
    const keeps = value <= limit;
    console.log(`${keeps ? '✓' : '✗'} ${what}: ${value.toPrecision(3)} ${unit} (at most ${limit})`);
    // Setting the exit code instead of exiting lets the remaining measurements run and print,
    // while the process still ends as failed.
    if (!keeps) process.exitCode = 1;
  }
}
