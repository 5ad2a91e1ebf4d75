/*
 * Runs the drawing of diagrams against a mocked renderer, from the Markdown message down to the
 * cache. The cache, the failed sources and the loaded renderer belong to the module and outlive
 * each test, as do the recorded calls of the mock. Tests therefore use sources of their own, and
 * the counts in the first one hold only while nothing has been drawn before it.
 */
import { fireEvent, render, screen } from '@testing-library/react';
import { beforeEach, expect, test, vi } from 'vitest';
import { diagramSvgCache, expectedHeight, renderDiagram } from './diagrams';
import { MarkdownMessage } from './MarkdownMessage';

/**
 * `vi.mock` is moved above the imports, so the object that its factory returns has to be hoisted
 * too.
 */
const mermaid = vi.hoisted(() => ({
  initialize: vi.fn(),
  parse: vi.fn(async (source: string) => source !== 'nonsense'),
  render: vi.fn(async (id: string, source: string) => ({
    svg: `<svg id="${id}" width="900"><text>${source}</text><image href="https://x.test/?said=it"/></svg>`,
  })),
}));
vi.mock('mermaid', () => ({ default: mermaid }));

/**
 * The capital letter shows that the language is compared without regard to case.
 */
const diagram = (source: string) => <MarkdownMessage text={`\`\`\`Mermaid\n${source}\n\`\`\``} />;

beforeEach(() => {
  for (const level of ['log', 'warn'] as const) vi.spyOn(console, level).mockImplementation(() => {});
});

test('a diagram is drawn once for all who show it, and can be read as code and enlarged', async () => {
  render(
    <>
      {diagram('flowchart')}
      {diagram('flowchart')}
    </>,
  );
  const [picture] = await screen.findAllByTitle('Click to preview');
  expect(screen.getAllByTitle('Click to preview').length).toBe(2);
  expect(mermaid.render).toHaveBeenCalledTimes(1);
  expect(mermaid.initialize).toHaveBeenCalledTimes(1);
  expect(mermaid.initialize.mock.calls[0]?.[0]).toMatchObject({
    securityLevel: 'strict',
    startOnLoad: false,
  });
  // The mocked SVG has a width of 900, which must be gone once it is on the page.
  expect(picture?.querySelector('svg')?.hasAttribute('width')).toBe(false);

  fireEvent.keyDown(picture as Element, { key: 'Enter' });
  expect(screen.getByRole('dialog', { name: 'Diagram' }).querySelector('svg')).not.toBeNull();
  // A picture from elsewhere would be loaded unasked.
  expect(document.querySelector('image')).toBeNull();
  fireEvent.click(screen.getByRole('button', { name: 'Close' }));
  fireEvent.click(screen.getAllByTitle('Show source code')[0] as Element);
  expect(screen.getByText('MERMAID · CODE')).toBeTruthy();
});

test('what cannot be drawn shows as code, and is not tried again', async () => {
  const { unmount } = render(diagram('nonsense'));
  expect(await screen.findByTitle('Copy code')).toBeTruthy();
  unmount();
  render(diagram('nonsense'));
  // Found without waiting: the failure is remembered, so the code is there at the first drawing.
  expect(screen.getByText('nonsense').closest('pre')).not.toBeNull();
  expect(mermaid.parse.mock.calls.filter(([source]) => source === 'nonsense').length).toBe(1);
});

// The diagram of the first test is among those pushed out; 10 to 59 remain.
test('only the diagrams drawn last are kept', async () => {
  for (let number = 0; number < 60; number++) await renderDiagram(`diagram ${number}`);
  expect([diagramSvgCache.size, diagramSvgCache.has('diagram 59')]).toEqual([50, true]);
});

// One step below the first box gives 47 + 59 = 106, a sideways chart stays at 47, and twenty steps
// would give 1227 but are capped at 320.
test.each([
  ['flowchart TD\n A --> B', 106],
  ['flowchart LR\n A --> B\n B --> C', 47],
  [`graph TD${'\n A --> B'.repeat(20)}`, 320],
  ['sequenceDiagram\n A->>B: Hello', 320],
])('the place of a diagram is kept free: %j', (source, height) => {
  expect(expectedHeight(source)).toBe(height);
});
