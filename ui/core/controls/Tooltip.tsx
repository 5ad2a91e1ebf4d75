import { cloneElement, type ReactElement, type ReactNode, type Ref } from 'react';

/** What a tooltip says, with the key that does the same. */
export function TooltipText({ text, keys }: { text: ReactNode; keys?: string }) {
  return (
    <>
      {text}
      {keys && <kbd className="rounded-sm bg-white/16 px-1 font-sans text-2xs leading-4">{keys}</kbd>}
    </>
  );
}

interface TooltipProps {
  text: ReactNode;
  keys?: string;
  /** What it explains. A plain text needs none of this: its `title` does the same. */
  children: ReactElement<{ title?: string; ref?: Ref<Element> }>;
}

/** What `Titles` shows of an element in place of its title. */
export const tips = new WeakMap<Element, ReactNode>();

export function Tooltip({ text, keys, children }: TooltipProps) {
  return cloneElement(children, {
    title: '',
    ref: (element) => {
      if (element) tips.set(element, <TooltipText text={text} keys={keys} />);
    },
  });
}
