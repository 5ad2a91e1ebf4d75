import { ChartNetwork, CodeXml, Copy } from 'lucide-react';
import {
  type KeyboardEvent,
  type MouseEvent,
  type ReactNode,
  useEffect,
  useMemo,
  useReducer,
  useState,
} from 'react';
import { cn, Dialog, DialogClose, DialogTitle, useCopy } from '../../../core/controls';
import { openClickedLink } from '../../../core/window/links';
import { writeOnBelow } from '../../../core/window/use-write-on';
import { CODE, CODE_HEAD, HeadButton } from './CodeBlock';
import { diagramSvgCache, expectedHeight, failedDiagramSources, renderDiagram } from './diagrams';

/** The drawn diagram, and null when it cannot be drawn. */
function useDiagram(source: string): string | null | undefined {
  const [drawn, redraw] = useReducer((count: number) => count + 1, 0);
  useEffect(() => {
    if (diagramSvgCache.has(source) || failedDiagramSources.has(source)) return;
    let isShown = true;
    console.log('[Mermaid] rendering diagram', source.length, source.slice(0, 120));
    renderDiagram(source)
      .then(
        (svg) => console.log('[Mermaid] render success', svg.length),
        (error) => console.warn('[Mermaid] render failed, showing raw code', error),
      )
      .finally(() => isShown && redraw());
    return () => {
      isShown = false;
    };
  }, [source]);
  // It stays for as long as it is shown, whatever is drawn after it.
  // biome-ignore lint/correctness/useExhaustiveDependencies: it has just been drawn
  const svg = useMemo(() => diagramSvgCache.get(source), [source, drawn]);
  return failedDiagramSources.has(source) ? null : svg;
}

interface DrawingProps {
  svg: string;
  /** Larger than it was drawn, if there is room. */
  isEnlarged?: boolean;
  className: string;
}

/** The picture in the size that its classes give it. */
function Drawing({ svg, isEnlarged, className }: DrawingProps) {
  function place(box: HTMLElement | null): void {
    const { content } = Object.assign(document.createElement('template'), { innerHTML: svg });
    const picture = content.firstElementChild;
    if (!box || !picture) return;
    // Anyone who has a diagram written could read in the address of a picture what is said here: none is loaded.
    for (const image of picture.querySelectorAll('image')) image.remove();
    picture.setAttribute('aria-label', 'Diagram');
    picture.removeAttribute('width');
    picture.removeAttribute('height');
    // The width in which it was drawn. Its colours stand in the same attribute.
    if (isEnlarged) (picture as SVGElement).style.removeProperty('max-width');
    picture.classList.add(...className.split(' '));
    box.replaceChildren(picture);
  }
  return <div ref={place} />;
}

const isLink = (target: EventTarget): boolean => (target as Element).closest('a') !== null;

/** Above and below a drawing. */
const PADDING = 20;
const FRAME = 'mt-2 w-1/2 overflow-hidden rounded-lg border border-line max-xl:w-full';

interface DiagramBlockProps {
  code: string;
  /** What shows when the diagram cannot be drawn. */
  raw: ReactNode;
}

export function DiagramBlock({ code, raw }: DiagramBlockProps) {
  const svg = useDiagram(code);
  const { copy } = useCopy(code);
  const [view, setView] = useState<'diagram' | 'code'>('diagram');
  const [isPreviewed, setPreviewed] = useState(false);
  // The text around it stays in place when it has been drawn.
  const [kept] = useState(() => (svg === undefined ? expectedHeight(code) + PADDING : undefined));

  function press(event: MouseEvent): void {
    event.stopPropagation();
    if (isLink(event.target)) openClickedLink(event.nativeEvent);
    else if (!getSelection()?.toString()) setPreviewed(true);
  }
  function pressKey(event: KeyboardEvent): void {
    if ((event.key !== 'Enter' && event.key !== ' ') || isLink(event.target)) return;
    event.preventDefault();
    setPreviewed(true);
  }

  if (svg === null) return raw;
  if (svg === undefined)
    return (
      <figure className={FRAME}>
        <figcaption className={CODE_HEAD}>MERMAID</figcaption>
        <p className="grid place-items-center text-sm text-faint" style={{ height: kept }}>
          Rendering diagram…
        </p>
      </figure>
    );
  return (
    <figure className={FRAME}>
      <figcaption className={CODE_HEAD}>
        <span className="flex-1">{view === 'diagram' ? 'MERMAID' : 'MERMAID · CODE'}</span>
        {view === 'code' && (
          <HeadButton title="Copy source" onClick={copy}>
            <Copy className="size-3" />
            Copy
          </HeadButton>
        )}
        {view === 'diagram' ? (
          <HeadButton title="Show source code" onClick={() => setView('code')}>
            <CodeXml className="size-3" />
            Show Code
          </HeadButton>
        ) : (
          <HeadButton title="Show diagram" onClick={() => setView('diagram')}>
            <ChartNetwork className="size-3" />
            Show Diagram
          </HeadButton>
        )}
      </figcaption>
      {view === 'diagram' ? (
        // biome-ignore lint/a11y/useSemanticElements: a button holds no links, a diagram may
        <div
          role="button"
          tabIndex={0}
          title="Click to preview"
          className="ring-inside flex max-h-85 scroll-bare cursor-zoom-in flex-col justify-center px-4 py-2.5"
          style={{ minHeight: kept }}
          onClick={press}
          onKeyDown={pressKey}
        >
          <Drawing svg={svg} className="mx-auto block max-h-80" />
        </div>
      ) : (
        <pre className={cn(CODE, 'max-h-85 overflow-auto')}>{code}</pre>
      )}
      <DiagramPreviewDialog open={isPreviewed} onClose={() => setPreviewed(false)} svg={svg} />
    </figure>
  );
}

interface DiagramPreviewDialogProps {
  open: boolean;
  onClose(): void;
  svg: string;
}

function DiagramPreviewDialog({ open, onClose, svg }: DiagramPreviewDialogProps) {
  return (
    <Dialog
      open={open}
      onClose={onClose}
      onKeyDown={(event) => writeOnBelow(event, onClose)}
      className="flex max-h-full max-w-220 flex-col p-0"
    >
      <header className="flex shrink-0 items-center justify-between pt-4 pr-4 pl-6">
        <DialogTitle>Diagram</DialogTitle>
        <DialogClose />
      </header>
      <div className="scroll-bare min-h-0 p-6 pt-2">
        <Drawing svg={svg} isEnlarged className="mx-auto block h-[70vh] max-w-full" />
      </div>
    </Dialog>
  );
}
