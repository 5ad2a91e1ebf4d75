import { type RefObject, useLayoutEffect } from 'react';

/** Leaves a picture of an element in its place for a moment, unless all around it went as well. */
function leavePicture(element: HTMLElement, className: string, ms: number): void {
  const { parentElement, offsetLeft, offsetTop, offsetWidth, offsetHeight } = element;
  const picture = element.cloneNode(true) as HTMLElement;
  queueMicrotask(() => {
    if (!parentElement?.isConnected) return;
    picture.inert = true;
    picture.setAttribute('aria-hidden', 'true');
    picture.classList.add(className);
    Object.assign(picture.style, {
      position: 'absolute',
      inset: 'auto',
      left: `${offsetLeft}px`,
      top: `${offsetTop}px`,
      width: `${offsetWidth}px`,
      height: `${offsetHeight}px`,
    });
    parentElement.append(picture);
    setTimeout(() => picture.remove(), ms);
  });
}

/** Lets an element go visibly, by the animation of this class. */
export function useLeaving(ref: RefObject<HTMLElement | null>, className: string, ms: number): void {
  useLayoutEffect(() => {
    const element = ref.current;
    return () => {
      if (element?.isConnected) leavePicture(element, className, ms);
    };
  }, [ref, className, ms]);
}
