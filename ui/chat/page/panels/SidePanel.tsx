import { X } from 'lucide-react';
import { type ReactNode, useEffect, useEffectEvent, useRef } from 'react';
import { IconButton } from '../../../core/controls';
import { FIELDS, isAnythingOpen, isTypingIn, useLayer } from '../../../core/window/layers';
import { PanelFrame } from '../../messages/thread/PanelFrame';

interface SidePanelProps {
  title: string;
  onClose(): void;
  /** Lies over another panel that stands there. */
  overlay?: boolean;
  children: ReactNode;
}

function liesOver(panel: Element, field: Element): boolean {
  const [over, under] = [panel.getBoundingClientRect(), field.getBoundingClientRect()];
  const isAcross = over.left < under.right && under.left < over.right;
  return isAcross && over.top < under.bottom && under.top < over.bottom;
}

/** Stands beside the chat. In a narrow window it slides over it. */
export function SidePanel({ title, onClose, overlay, children }: SidePanelProps) {
  const frame = useRef<HTMLElement>(null);
  // Anyone who opened it while they edited a message would give up the edit with the key. Elsewhere that is for the page.
  const closeFromEdit = (): unknown => {
    const { activeElement } = document;
    return activeElement?.matches('[data-chat-input=edit]') ? onClose() : false;
  };
  // After it the keyboard goes on in the page: what was pressed to open it would take the next Enter of a message.
  useLayer(true, closeFromEdit, frame, 'beside');
  // Whoever writes on sees what they write: it goes from over their field, a search only with the first letter. The edit of a
  // message keeps the focus below it.
  const uncover = useEffectEvent(({ type, target }: Event) => {
    const panel = frame.current;
    if (!panel || !(target instanceof Element) || !isTypingIn(target) || isAnythingOpen()) return;
    const isMeant = type === 'input' || !panel.querySelector(FIELDS);
    if (isMeant && !panel.contains(target) && liesOver(panel, target)) onClose();
  });
  useEffect(() => {
    const isOver = new AbortController();
    for (const act of ['focusin', 'input'])
      window.addEventListener(act, (event) => uncover(event), { signal: isOver.signal });
    return () => isOver.abort();
  }, []);
  return (
    <PanelFrame ref={frame} aria-label={title} overlay={overlay}>
      <header className="flex h-head shrink-0 items-center justify-between border-b border-line pr-3 pl-5">
        <h2 className="text-base font-semibold">{title}</h2>
        <IconButton label="Close" onClick={onClose}>
          <X className="size-4.5" />
        </IconButton>
      </header>
      {children}
    </PanelFrame>
  );
}
