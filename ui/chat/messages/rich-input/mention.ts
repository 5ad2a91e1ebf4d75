import { Mention } from '@tiptap/extension-mention';
import { closeHistory } from '@tiptap/pm/history';
import type { Node } from '@tiptap/pm/model';
import { Plugin, PluginKey, TextSelection } from '@tiptap/pm/state';
import type { Editor, Range } from '@tiptap/react';
import { exitSuggestion, type SuggestionProps } from '@tiptap/suggestion';
import { type MentionCandidate, offeredMentions } from '../text/MentionList';

/** What the host of an input knows of the people who can be mentioned in it. */
export interface MentionBridge {
  getUsers(): readonly MentionCandidate[];
  canMentionAll(): boolean;
  /** Told before the mention stands in the text. */
  onPick(candidate: MentionCandidate): void;
  /** The people are still to come. */
  isLoading?(): boolean;
}

/** An "@" with what was typed after it, while people are offered for it. */
export interface Suggestion {
  query: string;
  /** Where it stands in the window. */
  rect: DOMRect;
  pick(candidate: MentionCandidate): void;
}

const MAX_PEOPLE = 20;

/** Whom to offer, and nobody twice in one text. */
export function mentionEntries(bridge: MentionBridge, query: string, doc: Node): MentionCandidate[] {
  const mentioned = new Set<string>();
  doc.descendants(({ type, attrs }) => {
    if (type.name === 'mention') mentioned.add(String(attrs.id));
  });
  const canMentionAll = bridge.canMentionAll() && !mentioned.has('all');
  const users = bridge.getUsers().filter(({ id }) => !mentioned.has(String(id)));
  const entries = offeredMentions({ users, searchQuery: query, canMentionAll });
  return entries.slice(0, entries[0]?.id === 'all' ? MAX_PEOPLE + 1 : MAX_PEOPLE);
}

/** How many characters behind the "@" and its query already spell the rest of the picked name. */
export function typedNameRemainder(
  { state: { doc } }: Editor,
  range: Range,
  entry: MentionCandidate,
): number {
  if (entry.isAgent || entry.id === 'all') return 0;
  const words = entry.name.trim().toLowerCase().split(/\s+/);
  if (words.length < 2) return 0;
  const query = range.to - range.from - 1;
  const text = doc.textBetween(range.from + 1, doc.resolve(range.to).end(), null, '\uFFFC').toLowerCase();
  let matched = 0;
  for (let count = 1; count <= words.length; count += 1) {
    const start = words.slice(0, count).join(' ');
    if (!text.startsWith(start) || /^[\p{L}\p{N}_]/u.test(text.slice(start.length))) break;
    matched = start.length;
  }
  return Math.max(0, matched - query);
}

/** Texts in which a mention was just put, and where the blank ends that came with it. */
const givenBlanks = new WeakMap<Node, number>();

/** Puts a mention in the place of what was typed for it, with one blank behind it. */
function insertMention(editor: Editor, range: Range, entry: MentionCandidate): void {
  const { doc } = editor.state;
  const end = range.to + typedNameRemainder(editor, range, entry);
  const hasBlank = doc.resolve(end).nodeAfter?.text?.startsWith(' ');
  const label = entry.id === 'all' ? 'all' : entry.name;
  editor
    .chain()
    .focus()
    // An undo takes back who was chosen by mistake, and not the sentence.
    .command(({ tr }) => Boolean(closeHistory(tr)))
    .insertContentAt({ from: range.from, to: hasBlank ? end + 1 : end }, [
      { type: 'mention', attrs: { id: String(entry.id), label, mentionSuggestionChar: '@' } },
      { type: 'text', text: ' ' },
    ])
    .run();
  if (!hasBlank) givenBlanks.set(editor.state.doc, editor.state.selection.from);
}

/** Whoever goes on with a blank of their own, or with a sign that follows a name directly, has that in the place of the given one. */
const overGivenBlank = new Plugin({
  props: {
    handleTextInput({ state, dispatch }, from, to, text) {
      if (givenBlanks.get(state.doc) !== from || !/^[ ,.;:!?)'’]$/.test(text)) return false;
      dispatch(state.tr.insertText(text, from - 1, to));
      return true;
    },
  },
});

/** A double click selects a mention as it does a word. The browser would take the blank in front of it. */
const wholeByDoubleClick = new Plugin({
  props: {
    handleDoubleClickOn({ state, dispatch }, _, node, at) {
      if (node.type.name !== 'mention') return false;
      dispatch(state.tr.setSelection(TextSelection.create(state.doc, at, at + node.nodeSize)));
      return true;
    },
  },
});

const SUGGESTION = new PluginKey('mention');

/** Offers nobody any more for the "@" that is being typed. */
export const dismissSuggestion = (editor: Editor): void => exitSuggestion(editor.view, SUGGESTION);

interface MentionHost {
  onSuggestion(suggestion: Suggestion | null): void;
  /** Returns whether the key belongs to the list of people. */
  onKey(event: KeyboardEvent): boolean;
}

/** Mentions, and the "@" that opens the list of people. */
export const createMentionExtension = ({ onSuggestion, onKey }: MentionHost) =>
  Mention.extend({
    addProseMirrorPlugins() {
      return [overGivenBlank, wholeByDoubleClick, ...(this.parent?.() ?? [])];
    },
  }).configure({
    HTMLAttributes: { class: 'rivive-mention' },
    // An "@" that is left of a mention would offer everybody for the Enter that is meant to send.
    deleteTriggerWithBackspace: true,
    suggestion: {
      pluginKey: SUGGESTION,
      // The host finds the people itself, without a wait.
      minQueryLength: Number.POSITIVE_INFINITY,
      render: () => {
        const show = ({ editor, range, query, clientRect }: SuggestionProps) =>
          onSuggestion({
            query,
            rect: clientRect?.() ?? new DOMRect(),
            pick: (candidate) => insertMention(editor, range, candidate),
          });
        return {
          onStart: show,
          onUpdate: show,
          onExit: () => onSuggestion(null),
          onKeyDown: ({ event }) => onKey(event),
        };
      },
    },
  });
