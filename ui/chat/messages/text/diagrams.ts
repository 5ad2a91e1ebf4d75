import type { Mermaid } from 'mermaid';
import { loadPart } from '../../../core/on-demand';

/** Each takes 70 KB. */
const MOST_KEPT = 50;

/** Pixels of a box of a flowchart, and from one to the next. */
const [BOX, STEP] = [47, 59];
/** No diagram is shown higher in a message. */
const HIGHEST = 320;

/** The height that is kept free for a diagram until it is drawn: exact where one step follows the other. */
export function expectedHeight(source: string): number {
  const [kind = '', ...steps] = source.trim().split('\n');
  if (!/^(flowchart|graph|stateDiagram)/.test(kind)) return HIGHEST;
  return /\b(LR|RL)\b/.test(kind) ? BOX : Math.min(HIGHEST, BOX + STEP * steps.length);
}

/** The diagrams that were drawn last, wherever their sources stand; one that failed is not tried again. */
export const diagramSvgCache = new Map<string, string>();
export const failedDiagramSources = new Set<string>();
const pendingDiagramRenders = new Map<string, Promise<string>>();
let diagramRenderCounter = 0;

let renderer: Promise<Mermaid> | undefined;

/** The renderer of diagrams, which is larger than all else in the application and so loaded with the first of them. */
export function loadDiagramRenderer(): Promise<Mermaid> {
  renderer ??= loadPart(() => import('mermaid')).then(
    ({ default: mermaid }) => {
      const fitted = { useMaxWidth: true };
      mermaid.initialize({
        startOnLoad: false,
        securityLevel: 'strict',
        suppressErrorRendering: true,
        theme: 'base',
        themeVariables: {
          background: '#ffffff',
          primaryColor: '#f6f8fa',
          primaryTextColor: '#24292f',
          primaryBorderColor: '#d0d7de',
          lineColor: '#6e7781',
          secondaryColor: '#eaeef2',
          tertiaryColor: '#ffffff',
          fontFamily: 'inherit',
          fontSize: '13px',
        },
        // A message has little height: a diagram that is drawn close together can still be read in it.
        flowchart: {
          curve: 'basis',
          minNodeWidth: 0,
          padding: 10,
          nodeSpacing: 30,
          rankSpacing: 28,
          ...fitted,
        },
        er: fitted,
        sequence: fitted,
        class: fitted,
      });
      console.log('[Mermaid] loaded and initialized');
      return mermaid;
    },
    (error) => {
      console.error('[Mermaid] failed to load module', error);
      throw error;
    },
  );
  return renderer;
}

async function draw(source: string): Promise<string> {
  const mermaid = await loadDiagramRenderer();
  const id = `mermaid-${++diagramRenderCounter}-${Date.now()}`;
  if (!(await mermaid.parse(source, { suppressErrors: true }))) throw new Error('Invalid diagram syntax');
  return (await mermaid.render(id, source)).svg;
}

/** The picture of a diagram as SVG text. */
export async function renderDiagram(source: string): Promise<string> {
  const drawn = diagramSvgCache.get(source);
  if (drawn) return drawn;
  const pending = pendingDiagramRenders.get(source) ?? draw(source);
  pendingDiagramRenders.set(source, pending);
  try {
    const svg = await pending;
    diagramSvgCache.set(source, svg);
    const [oldest = ''] = diagramSvgCache.keys();
    if (diagramSvgCache.size > MOST_KEPT) diagramSvgCache.delete(oldest);
    return svg;
  } catch (error) {
    failedDiagramSources.add(source);
    throw error;
  } finally {
    pendingDiagramRenders.delete(source);
  }
}
