import { unsentKey } from '../../../core/session';
import { local } from '../../../core/storage/local';
import type { ConversationStore } from '../state';
import { type AssistantDraft, joinDrafts, NO_DRAFT } from './draft';

type Words = Pick<AssistantDraft, 'text' | 'pasted'>;

interface Kept extends Words {
  /** What was sent, while no chat has it yet. */
  leaving?: Words;
}

const draftKey = () => unsentKey('assistant');
const wordsOf = ({ text, pasted }: AssistantDraft): Words => ({ text, pasted });
const isEmpty = ({ text, pasted }: Words): boolean => !text && pasted.length === 0;

/**
 * What the employee is writing to the assistant. All windows show the same, and it outlives the page and the session until
 * its chat has it. Files do not.
 */
export class Writing {
  readonly #state: ConversationStore;

  constructor(state: ConversationStore) {
    this.#state = state;
    window.addEventListener('storage', ({ key, newValue, storageArea }) => {
      if (storageArea !== localStorage || key !== draftKey()) return;
      const { text, pasted }: Kept = newValue ? JSON.parse(newValue) : NO_DRAFT;
      state.setState(({ draft }) => ({ draft: { ...draft, text, pasted } }));
    });
  }

  #keep(): void {
    const { draft, leaving } = this.#state.getState();
    const words = wordsOf(draft);
    const sent = wordsOf(leaving.reduce(joinDrafts, NO_DRAFT));
    if (!isEmpty(sent)) local.setJson(draftKey(), { ...words, leaving: sent });
    else if (isEmpty(words)) local.remove(draftKey());
    else local.setJson(draftKey(), words);
  }

  readonly write = (changes: Partial<AssistantDraft>): void => {
    this.#state.setState(({ draft }) => ({ draft: { ...draft, ...changes } }));
    this.#keep();
  };

  /** Shows what was being written, or was on its way, when the page or the session ended. */
  readonly goOn = (): void => {
    if (this.#state.getState().draft !== NO_DRAFT) return;
    const { leaving, ...draft } = local.getJson<Kept>(draftKey()) ?? { ...NO_DRAFT };
    this.#state.setState({ draft: joinDrafts({ ...NO_DRAFT, ...leaving }, { ...NO_DRAFT, ...draft }) });
  };

  /** Takes it out of the field, to be sent. */
  take(): AssistantDraft {
    const { draft, leaving } = this.#state.getState();
    this.#state.setState({ leaving: [...leaving, draft] });
    this.write(NO_DRAFT);
    return draft;
  }

  /** A chat has it, or nobody wants it any more. */
  hasLeft(sent: AssistantDraft): void {
    this.#state.setState(({ leaving }) => ({ leaving: leaving.filter((one) => one !== sent) }));
    this.#keep();
  }

  /** What could not be sent stands in the field again. */
  giveBack(sent: AssistantDraft): void {
    this.write(joinDrafts(sent, this.#state.getState().draft));
    this.hasLeft(sent);
  }
}
