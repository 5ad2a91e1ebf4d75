/*
 * Checks attachments mostly through what a reader sees: grids and link cards are rendered and
 * their text compared, while the parsers and the time format are called directly. The global fetch
 * is replaced for each test and fails unless the test gives it an answer. Clock, globals, mocks
 * and the link cache are shared, so they are put back after each test.
 */
import { act, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { networkManager } from '../../../core/network';
import { AttachmentGrid } from './AttachmentGrid';
import { LinkPreview } from './LinkPreview';
import { fetchLinkMetadata, linkPreviewCache, parseHtmlMeta, youTubeVideoId } from './link-metadata';
import { formatMediaTime } from './media-time';

const fetched = vi.fn<(address: string) => Promise<Response>>();

beforeEach(() => {
  vi.stubGlobal('fetch', fetched);
  // The default is a failing network, so a test that sets no answer sees what is shown without
  // one.
  fetched.mockRejectedValue(new TypeError('Failed to fetch'));
  for (const level of ['log', 'warn', 'error'] as const)
    vi.spyOn(console, level).mockImplementation(() => {});
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
  // Drops the answers and recorded calls of the test; the next beforeEach sets the failing default
  // again.
  fetched.mockReset();
  // The cache belongs to the module and outlives a render; an address left in it would be answered
  // without a request in a later test.
  linkPreviewCache.clear();
});

const file = (file_name: string, type = 'file') => ({
  type,
  file_name,
  file_url: `https://files.test/${file_name}`,
});
const pictures = (count: number) => Array.from({ length: count }, (_, n) => file(`${n}.png`, 'image'));

// Each row gives a name, the attachments, the number of tiles and the whole text. Six pictures
// make four tiles, and the remaining two become '+2'. Name and type label follow each other
// without a space in textContent, hence 'old.aviAVI'.
test.each([
  ['one picture', pictures(1), 1, ''],
  ['more pictures than tiles', pictures(6), 4, '+2'],
  ['a video that the window cannot play', [file('old.avi', 'video')], 0, 'old.aviAVI'],
  ['an address that is none', [{ ...file('x.png', 'image'), file_url: 'undefined' }], 0, ''],
  ['files', [file('a.pdf'), file('b.zip'), file('c.zip')], 0, 'a.pdfPDF+2 more files'],
])('%s', (_, attachments, tiles, words) => {
  const { container } = render(<AttachmentGrid attachments={attachments} />);
  // Tiles are counted by their label, which begins with 'Open' unless the picture is broken.
  expect(container.querySelectorAll('[aria-label^=Open]').length).toBe(tiles);
  expect(container.textContent).toBe(words);
});

test('the text of a file shows its first lines, the others at the reader’s wish', async () => {
  // Two lines and ten more make twelve. 'day 9' is the last of them, so it can show only after the
  // click.
  const lines = ['# Plan', '- **dry** shoes', ...Array.from({ length: 10 }, (_, n) => `day ${n}`)];
  fetched.mockResolvedValue(new Response(lines.join('\n')));
  render(<AttachmentGrid attachments={[file('plan.md')]} />);
  expect(await screen.findByText('10 of 12 lines')).toBeTruthy();
  expect(screen.getByText('dry').tagName).toBe('STRONG');
  fireEvent.click(screen.getByText('Show more'));
  expect(screen.getByText('day 9')).toBeTruthy();
});

test('a file that is one long line shows its beginning', async () => {
  // 400,000 times five characters is about 2 MB, below the limit of 5,000,000 bytes, so the count
  // has no '+'. Being a single line, it can be shortened only by length, not by lines.
  const line = `**a** \`b\` ${'word '.repeat(400_000)}`;
  fetched.mockResolvedValue(new Response(line));
  const { container } = render(<AttachmentGrid attachments={[file('long.md')]} />);
  expect(await screen.findByText('1 of 1 lines')).toBeTruthy();
  expect(container.textContent?.length).toBeLessThan(6000);
  fireEvent.click(screen.getByText('Show more'));
  // The expanded text has a bound too; the click must not put all two million characters on the
  // page.
  expect(container.textContent?.length).toBeLessThan(110_000);
});

test('of a file without an end only the beginning is loaded', async () => {
  // 200,000 times five bytes is 1,000,000 per piece, so five pieces reach the limit. They hold a
  // million line breaks, and the empty rest after the last one counts as a line: 1000001, with '+'
  // for the cut.
  const piece = new TextEncoder().encode('drop\n'.repeat(200_000));
  let isLeft = false;
  const endless = new ReadableStream({
    pull: (stream) => stream.enqueue(piece),
    cancel: () => {
      isLeft = true;
    },
  });
  fetched.mockResolvedValue(new Response(endless));
  render(<AttachmentGrid attachments={[file('river.txt')]} />);
  expect(await screen.findByText('10 of 1000001+ lines')).toBeTruthy();
  // Stopping to read is not enough: the stream has to be cancelled, or its source would never
  // learn that nobody wants more.
  expect(isLeft).toBe(true);
});

test('a text file that the store refuses says so, and shows once there is a network again', async () => {
  fetched.mockResolvedValue(new Response('<Error>AccessDenied</Error>', { status: 403 }));
  render(<AttachmentGrid attachments={[file('notes.txt')]} />);
  expect(await screen.findByText('Failed to load preview')).toBeTruthy();
  expect(screen.queryByText(/AccessDenied/)).toBeNull();
  // Makes a new Response for each call, since a body can be read only once and both changes of the
  // network below may lead to a request.
  fetched.mockImplementation(async () => new Response('Dry shoes'));
  // Each change gets its own act, so that the component renders in between and its effect sees the
  // network change.
  for (const isOnline of [false, true]) act(() => networkManager.state.setState(isOnline));
  expect(await screen.findByText('Dry shoes')).toBeTruthy();
});

test('a page is known by what it says of itself', () => {
  const html = `<title>Weirs</title><meta property="og:title" content=" Ardle weir ">
    <meta name="description" content="Levels"><meta name="twitter:image" content="/weir.jpg">`;
  // The og:title wins over the title tag and loses its spaces, the plain description fills in for
  // a missing og one, and the picture's path is resolved against the page.
  expect(parseHtmlMeta(html, 'https://water.test/ardle')).toEqual({
    title: 'Ardle weir',
    description: 'Levels',
    image: 'https://water.test/weir.jpg',
  });
});

test('what the desktop process found in the source of a page is shown as the page means it', async () => {
  const data = {
    title: 'Tea &amp; cake &lt;3',
    description: null,
    image: '/tea.jpg?a=1&amp;b=2',
    siteName: null,
  };
  // The server is asked first and fails with the default fetch, so the answer comes from this
  // second source. Its null fields are left out of the result.
  vi.stubGlobal('rivive', { notification: { fetchOgMetadata: async () => ({ success: true, data }) } });
  expect(await fetchLinkMetadata('https://water.test/ardle')).toEqual({
    title: 'Tea & cake <3',
    image: 'https://water.test/tea.jpg?a=1&b=2',
  });
});

test('a link shows its host when nobody knows the page in time, and completes itself later', async () => {
  vi.useFakeTimers();
  // Keeps the resolver of the pending response, so the test decides when the answer arrives.
  let answer = (_: Response) => {};
  fetched.mockReturnValue(new Promise((resolve) => (answer = resolve)));
  render(<LinkPreview url="www.water.test/ardle" />);
  expect(screen.queryByText('water.test')).toBeNull();
  act(() => vi.advanceTimersByTime(7000));
  expect(screen.getByText('water.test')).toBeTruthy();
  // findByText waits with timers of its own, which would stand still under the fake clock.
  vi.useRealTimers();
  answer(Response.json({ data: { title: 'Ardle weir', site_name: 'Water' } }));
  expect(await screen.findByText('Ardle weir')).toBeTruthy();
  expect(screen.getByText('Water · water.test')).toBeTruthy();
});

test('a card of the assistant says where its link leads, and asks nobody', () => {
  // Only calls from here on may count for the check below.
  fetched.mockClear();
  render(<LinkPreview url="https://evil.test/?q=secret" isUnasked />);
  expect(screen.getByText('evil.test')).toBeTruthy();
  expect(fetched).not.toHaveBeenCalled();
});

// An id has exactly eleven characters: the longer one is refused and not cut short. The first row
// has another parameter before v.
test.each([
  ['https://www.youtube.com/watch?app=desktop&v=dQw4w9WgXcQ&t=1', 'dQw4w9WgXcQ'],
  ['https://youtu.be/dQw4w9WgXcQ?si=1', 'dQw4w9WgXcQ'],
  ['https://www.youtube.com/shorts/dQw4w9WgXcQ', 'dQw4w9WgXcQ'],
  ['https://youtu.be/dQw4w9WgXcQlonger', undefined],
  ['https://www.youtube.com/@weirs', undefined],
])('%s plays %s', (url, id) => {
  expect(youTubeVideoId(url)).toBe(id);
});

const MINUTE = 60_000;
/**
 * A fixed present, passed in as the second argument, keeps the expected words the same on whatever
 * day the tests run.
 */
const NOW = Date.parse('2026-03-18T12:00:00Z');
// The first column is in minutes. 125 of them are rounded down to two hours; 13 days back is still
// the same year, so the year is left out, while 365 days back shows it.
test.each([
  [0.5, 'Just now'],
  [1, '1 minute ago'],
  [125, '2 hours ago'],
  [25 * 60, 'Yesterday'],
  [13 * 24 * 60, 'Mar 5'],
  [365 * 24 * 60, 'Mar 18, 2025'],
])('%d minutes ago is "%s"', (minutes, words) => {
  expect(formatMediaTime(new Date(NOW - minutes * MINUTE).toISOString(), NOW)).toBe(words);
});
