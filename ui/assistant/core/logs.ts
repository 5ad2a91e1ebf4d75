import { createStore } from 'zustand/vanilla';

/** Rises with every change of what the assistant logs in this window: its usage, its actions and the votes. */
const changes = createStore(() => 0);

export const assistantLogChanged = (): void => changes.setState((count) => count + 1, true);

export const onAssistantLogChange = (listener: () => void): (() => void) =>
  changes.subscribe(() => listener());
