import { useEffect, useState, useSyncExternalStore } from 'react';
import { documentActions } from './documents';
import { editorActions } from './editor';
import { listActions } from './list';
import { type InvoicingState, openingState } from './state';

/** The state of one visit to the invoicing screen, with everything that can be done there. */
export function createInvoicing() {
  let state = openingState();
  const listeners = new Set<() => void>();
  const store = {
    get: () => state,
    change(changes: Partial<InvoicingState>): void {
      state = { ...state, ...changes };
      for (const changed of listeners) changed();
    },
  };
  return {
    getState: store.get,
    subscribe(changed: () => void): () => void {
      listeners.add(changed);
      return () => listeners.delete(changed);
    },
    actions: {
      ...listActions(store),
      ...documentActions(store),
      ...editorActions(store),
    },
  };
}

export function useInvoicing() {
  const [{ getState, subscribe, actions }] = useState(createInvoicing);
  const state = useSyncExternalStore(subscribe, getState);
  useEffect(() => actions.enter(), [actions]);
  return { ...state, ...actions };
}

export type Invoicing = ReturnType<typeof useInvoicing>;
