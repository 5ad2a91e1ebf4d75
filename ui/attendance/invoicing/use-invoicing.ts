import { useEffect, useState } from 'react';
import { useStore } from 'zustand';
import { createStore } from 'zustand/vanilla';
import { askBeforeLeaving } from '../../core/window/leaving';
import { documentActions } from './documents';
import { editorActions } from './editor';
import { listActions, restorePage, useInvoicePage } from './list';
import { openingState } from './state';

/** One visit to the invoicing screen, with everything that can be done there. */
function createInvoicing() {
  restorePage();
  const store = createStore(openingState);
  const actions = { ...listActions(store), ...documentActions(store), ...editorActions(store) };
  return { store, actions };
}

export function useInvoicing() {
  const [{ store, actions }] = useState(createInvoicing);
  const state = useStore(store);
  const page = useInvoicePage(state);
  useEffect(() => {
    actions.resumeEditor();
    const ends = [actions.enter(), actions.followDraft(), askBeforeLeaving(actions.mayLeaveEditor, true)];
    return () => {
      for (const end of ends) end();
    };
  }, [actions]);
  return { ...state, ...page, ...actions };
}

export type Invoicing = ReturnType<typeof useInvoicing>;
