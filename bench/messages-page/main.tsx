import './page.css';
import { marked } from 'marked';
import { createRoot } from 'react-dom/client';
import { MessageItem } from '../../ui/chat/messages/item/MessageItem';
import { renderMessage } from '../../ui/chat/messages/text/MarkdownMessage';
import { VirtualList } from '../../ui/core/controls';
import { formattedTexts, mixedTexts } from './texts';
import { timeKeys, Writing } from './writing';

const COUNT = 10_000;
const PEOPLE = [
  { id: 5, name: 'Owen Treharne' },
  { id: 12, name: 'Hana Sakamoto' },
  { id: 7, name: 'Rosalind Pike' },
];

const messages = mixedTexts(COUNT).map((message, index) => ({
  id: index,
  message,
  time: '9:30 AM',
  senderId: PEOPLE[index % 3]?.id,
  name: PEOPLE[index % 3]?.name,
  isGrouped: index % 4 === 0,
}));
type Message = (typeof messages)[number];

const texts = formattedTexts(COUNT);

/** How a message is drawn, and how high that usually is. */
const rows = {
  plain: [({ message }: Message) => <p className="py-1 text-md whitespace-pre-wrap">{message}</p>, 56],
  formatted: [(message: Message) => <MessageItem {...message} groupMembers={PEOPLE} hoverFullBleed />, 84],
} as const;

const nextFrame = () => new Promise(requestAnimationFrame);

/** Milliseconds for all texts. */
function timed(work: (text: string) => unknown): number {
  const start = performance.now();
  for (const text of texts) work(text);
  return performance.now() - start;
}

/** Whether the last entry ends where the list does. */
function isOpen(): boolean {
  const last = document.querySelector(`[data-index="${COUNT - 1}"]`)?.getBoundingClientRect();
  return last !== undefined && Math.abs(last.bottom - innerHeight) < 1;
}

const page = {
  /** How many times as long it takes to make views of texts as to find what they are made of. */
  markdown(): number {
    const tokens = timed((text) => marked.lexer(text));
    return timed((text) => renderMessage(text, { groupMembers: PEOPLE })) / tokens;
  },

  /** Milliseconds from opening a list until its last entry is seen in its place. */
  async open(kind: keyof typeof rows): Promise<number> {
    const [row, estimatedHeight] = rows[kind];
    // A list knows how high an entry was when it was last drawn, which these never were.
    const items = messages.map((message) => ({ ...message }));
    await nextFrame();
    const start = performance.now();
    root.render(
      <VirtualList
        key={kind}
        items={items}
        keyOf={({ id }) => id}
        estimatedHeight={estimatedHeight}
        startAt="end"
      >
        {row}
      </VirtualList>,
    );
    do await nextFrame();
    while (!isOpen());
    // What a frame draws is seen when the next one begins.
    await nextFrame();
    return performance.now() - start;
  },

  /** Opens the list while it grows, with the composer or a bare field below it. */
  async write(isBare: boolean): Promise<void> {
    root.render(<Writing isBare={isBare} messages={messages} members={PEOPLE} />);
    await nextFrame();
    keyTimes.length = 0;
  },
  /** Milliseconds of every key that was pressed there. */
  keyTimes: () => keyTimes,

  async close(): Promise<void> {
    root.render(null);
    await nextFrame();
    await nextFrame();
  },
};

const keyTimes: number[] = [];
timeKeys(keyTimes);

const root = createRoot(document.getElementById('root') as HTMLElement);
export type BenchPage = typeof page;
Object.assign(window, { bench: page });
