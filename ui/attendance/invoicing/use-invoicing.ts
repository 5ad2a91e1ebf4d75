/*
 * Joins the store, the actions and the kept draft of one visit into the single object that the
 * screen uses. They are made once for each mount and stay the same; the effect starts the visit,
 * and its cleanup ends it.
 */
import { useEffect, useState } from 'react';
import { useStore } from 'zustand';
import { createStore } from 'zustand/vanilla';
import { documentActions } from './documents';
import { keepInvoice } from './draft';
import { editorActions } from './editor';
import { listActions, restorePage, useInvoicePage } from './list';
import { openingState } from './state';

/** One visit to the invoicing screen, with everything that can be done there. */
function createInvoicing() {
  restorePage();
  const kept = keepInvoice();
  const store = createStore(() => openingState(kept));
  const actions = { ...listActions(store), ...documentActions(store), ...editorActions(store, kept) };
  return { store, actions, kept };
}

export function useInvoicing() {
  const [{ store, actions, kept }] = useState(createInvoicing);
  const state = useStore(store);
  const page = useInvoicePage(state);
  useEffect(() => {
    actions.resumeEditor();
    const ends = [actions.enter(), kept.letGo];
    return () => {
      for (const end of ends) end();
    };
  }, [actions, kept]);
  // Later spreads win: a key of `page` replaces the same key of the state.
  return { ...state, ...page, ...actions };
}

export type Invoicing = ReturnType<typeof useInvoicing>;
