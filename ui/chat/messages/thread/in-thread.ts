/** Whether something stands in a thread, beside which its chat is open as well. */
export const isInThread = (element: Element): boolean => element.closest('[aria-label=Thread]') !== null;
