import { forgetOnWorkspaceChange } from '../../../core/data/workspace';
import { type KeptWriting, keepWriting } from '../../../core/session/kept';
import { keepFiles, keptFiles } from '../../../core/storage/written-on-disk';
import type { ConversationStore } from '../state';
import { type AssistantDraft, joinDrafts, NO_DRAFT } from './draft';

type Words = Pick<AssistantDraft, 'text' | 'pasted'>;

interface Kept extends Words {
  /** What was sent, while no chat has it yet. */
  leaving?: Words;
  /** Where it was being written, unless that was a new chat. */
  chatId?: string;
}

const wordsOf = ({ text, pasted }: AssistantDraft): Words => ({ text, pasted });
const isEmpty = ({ text, pasted }: Words): boolean => !text && pasted.length === 0;

/** What the employee is writing to the assistant. It outlives the page and the session until its chat has it. */
export class Writing {
  readonly #state: ConversationStore;
  #kept: KeptWriting<Kept> | undefined;
  /** Which files are kept, and under which key. */
  #files: { place: string; files: readonly File[] } = { place: '', files: [] };
  /** The chat of what was left, until that is open again. */
  chatId: string | undefined;

  constructor(state: ConversationStore) {
    this.#state = state;
    state.subscribe(({ chatId, draft }, before) => {
      if (chatId !== before.chatId && (!isEmpty(draft) || draft.files.length > 0)) this.#keep();
    });
    forgetOnWorkspaceChange(() => {
      this.#kept?.letGo();
      this.#kept = undefined;
    });
  }

  /** Whose it is is known by the first word. */
  #keeper(): KeptWriting<Kept> {
    this.#kept ??= keepWriting('assistant');
    return this.#kept;
  }

  #keep(): void {
    const { draft, leaving, chatId } = this.#state.getState();
    const sent = leaving.reduce(joinDrafts, NO_DRAFT);
    const { files } = joinDrafts(sent, draft);
    const words = { ...wordsOf(draft), ...(chatId && { chatId }) };
    if (!isEmpty(sent)) this.#keeper().write({ ...words, leaving: wordsOf(sent) });
    else if (isEmpty(words) && files.length === 0) this.#keeper().forget();
    else this.#keeper().write(words);
    this.#keepFiles(files);
  }

  #keepFiles(files: readonly File[]): void {
    const place = this.#keeper().place();
    const known = this.#files;
    const isSame = files.length === known.files.length && files.every((one, at) => one === known.files[at]);
    if (isSame && place === known.place) return;
    this.#files = { place, files };
    void keepFiles(place, files, place === known.place ? known.files : []);
  }

  readonly write = (changes: Partial<AssistantDraft>): void => {
    this.#state.setState(({ draft }) => ({ draft: { ...draft, ...changes } }));
    this.#keep();
  };

  /** Adds what was dictated, which may take longer to understand than the field is there. */
  readonly say = (words: string): void => {
    const { text } = this.#state.getState().draft;
    this.write({ text: text && !/\s$/.test(text) ? `${text} ${words}` : text + words });
  };

  /** Adds what was written elsewhere, below what stands there. */
  add(text: string): void {
    this.write(joinDrafts(this.#state.getState().draft, { ...NO_DRAFT, text }));
  }

  async #goOnWithFiles(): Promise<void> {
    const kept = this.#keeper();
    const place = kept.place();
    this.#files = { place, files: [] };
    const files = await keptFiles(place);
    if (files.length === 0 || kept !== this.#kept) return;
    this.#files = { place, files };
    this.write({ files: [...files, ...this.#state.getState().draft.files] });
  }

  /** Shows what was being written, or was on its way, when the page or the session ended. */
  readonly goOn = (): void => {
    if (this.#state.getState().draft !== NO_DRAFT) return;
    const { leaving, chatId, ...words } = this.#keeper().read() ?? { ...NO_DRAFT };
    this.chatId = chatId;
    this.#state.setState({ draft: joinDrafts({ ...NO_DRAFT, ...leaving }, { ...NO_DRAFT, ...words }) });
    void this.#goOnWithFiles();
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
