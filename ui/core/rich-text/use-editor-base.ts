import './editor.css';
import { ListKeymap } from '@tiptap/extension-list';
import { Placeholder } from '@tiptap/extensions';
import type { Node, ParseOptions } from '@tiptap/pm/model';
import { EditorState, Plugin, Selection } from '@tiptap/pm/state';
import type { EditorView } from '@tiptap/pm/view';
import {
  type Content,
  createDocument,
  type Editor,
  Extension,
  type Extensions,
  type UseEditorOptions,
  useEditor,
} from '@tiptap/react';
import { StarterKit, type StarterKitOptions } from '@tiptap/starter-kit';
import { useEffect, useInsertionEffect, useRef } from 'react';
import { cn } from '../controls';
import { nameEditor } from '../window/caret';
import { caretLeft } from '../window/go-on';
import { BehindLink } from './behind-link';
import { characterLimit } from './character-limit';
import { LinkTargets } from './link-targets';
import { withLineEnds } from './list-marks';
import { isAddress, OwnAddress } from './own-address';
import { Pasted } from './pasted';
import { plainText } from './plain-text';
import { BulletedList, NumberedList, TYPED_BLOCKS, TypedMarks } from './typed-marks';
import { TypedOver } from './typed-over';

type KitOptions = Partial<StarterKitOptions>;

interface EditorBaseOptions
  extends Pick<UseEditorOptions, 'editable' | 'editorProps' | 'onBlur' | 'onFocus' | 'parseOptions'> {
  /** What the text is, for a screen reader. */
  label: string;
  /** The text to begin with: HTML or a document. */
  content: Content;
  placeholder?: string;
  /** Which of the usual marks and blocks there are, and what they do. */
  kit?: KitOptions;
  /** Marks, blocks and habits of this kind of text alone. */
  extensions?: Extensions;
  /** The most characters that can be written. */
  limit?: number;
  /** For the text itself, such as its height. */
  className?: string;
  /** Told at the start and at each change. */
  onChange?(editor: Editor): void;
  /** Takes a paste on itself by answering true. */
  onPaste?(view: EditorView, event: ClipboardEvent): boolean;
}

const TEXT = [
  'px-3 py-2.5 text-base outline-none wrap-anywhere',
  // Each line runs in the direction of its own script.
  '[&_:is(p,h1,h2,h3,h4)]:[unicode-bidi:plaintext]',
  '[&_:is(ul,ol)]:pl-5 [&_ul]:list-disc [&_ol]:list-decimal [&_a]:text-brand [&_a]:underline [&_:is(h1,h2,h3,h4)]:font-semibold',
  '[&_blockquote]:border-l-3 [&_blockquote]:border-line [&_blockquote]:pl-3 [&_blockquote]:text-quiet',
  '[&_code]:rounded-sm [&_code]:bg-ground [&_code]:px-1 [&_code]:py-0.5 [&_code]:font-mono [&_code]:text-[0.85em]',
  '[&_pre]:rounded-md [&_pre]:bg-ground [&_pre]:px-3 [&_pre]:py-2 [&_pre]:whitespace-pre-wrap [&_pre_code]:bg-transparent [&_pre_code]:p-0',
  '[&_.is-editor-empty]:before:pointer-events-none [&_.is-editor-empty]:before:float-left [&_.is-editor-empty]:before:h-0 [&_.is-editor-empty]:before:text-faint [&_.is-editor-empty]:before:whitespace-pre-line [&_.is-editor-empty]:before:content-[attr(data-placeholder)]',
];

/** Web and mail addresses; one without a scheme is a web address. Whatever else is pasted stays text. */
function isLinkTarget(address: string): boolean {
  // Browsers read an address without the blanks in it. Digits after a colon are a port.
  const [, scheme] = /^([a-z][a-z\d+.-]*):(?!\d)/i.exec(address.replace(/[\s\p{Cc}]/gu, '')) ?? [];
  return !scheme || /^(https?|mailto)$/i.test(scheme);
}

/**
 * The Tab key indents an entry of a list. Where it cannot, as in the first one, it would lead to the next button, and the words
 * after it as well.
 */
const TabInList = Extension.create({
  name: 'tabInList',
  // After the list itself.
  priority: 50,
  addKeyboardShortcuts: () => ({ Tab: ({ editor }) => editor.isActive('listItem') }),
  addProseMirrorPlugins() {
    let lastKey = '';
    /** Whoever has come by Tab, and done nothing else here, is on the way to another field. */
    let isPassing = false;
    const stay = (): void => {
      lastKey = '';
      isPassing = false;
    };
    return [
      new Plugin({
        props: {
          handleDOMEvents: {
            blur: stay,
            mousedown: stay,
            keyup(_, { key }) {
              if (key === 'Tab' && lastKey === '') isPassing = true;
            },
            keydown(_, { key }) {
              const leadsOn = isPassing && key === 'Tab';
              if (key !== 'Shift') {
                lastKey = key;
                isPassing = false;
              }
              // The list does not hear the key, and the browser does what it always does.
              return leadsOn;
            },
          },
        },
      }),
    ];
  },
});

/** Whoever takes away the empty line of a removed entry has one list again: the entries below it were numbered from 1. */
function closeGap({ state: { selection, tr }, view }: Editor): boolean {
  const { $from, empty } = selection;
  if (!empty || $from.depth === 0 || $from.parent.content.size > 0) return false;
  const [place, around] = [$from.index(-1), $from.node(-1)];
  const type = around.maybeChild(place - 1)?.type;
  if (!type?.name.endsWith('List') || around.maybeChild(place + 1)?.type !== type) return false;
  const end = $from.before();
  tr.delete(end, $from.after()).join(end);
  view.dispatch(tr.setSelection(Selection.near(tr.doc.resolve(end - 1), -1)).scrollIntoView());
  return true;
}

/** From the line below a list Tab leads on as from any other. It would take that line into the list, with the next words. */
const ListKeys = ListKeymap.extend({
  addKeyboardShortcuts() {
    const keys = this.parent?.();
    return {
      ...keys,
      Tab: () => false,
      Backspace: (press) => closeGap(press.editor) || (keys?.Backspace?.(press) ?? false),
    };
  },
});

function redo({ editor }: { editor: Editor }): true {
  editor.commands.redo();
  return true;
}

/** Where nothing is left to bring back, the key would go on as the one without Shift, as on a Mac, and take the last words away. */
const RedoAlone = Extension.create({
  name: 'redoAlone',
  addKeyboardShortcuts: () => ({ 'Shift-Mod-z': redo, 'Shift-Mod-я': redo }),
});

const leaveSelection =
  (step: 1 | -1) =>
  ({ editor: { state, commands } }: { editor: Editor }): boolean => {
    const { head } = step > 0 ? Selection.atEnd(state.doc) : Selection.atStart(state.doc);
    const isThere = state.selection.head * step >= head * step;
    return !state.selection.empty && isThere && commands.setTextSelection(head);
  };

/**
 * Where the key leads no further, as at the end of a text that was just copied whole, browsers leave it selected: the next letter
 * would replace it.
 */
const LeaveSelection = Extension.create({
  name: 'leaveSelection',
  addKeyboardShortcuts: () => ({
    'Mod-ArrowLeft': leaveSelection(-1),
    'Mod-ArrowRight': leaveSelection(1),
  }),
});

const isAtEnd = ({ editor: { state } }: { editor: Editor }): boolean =>
  state.selection.empty && state.selection.head >= Selection.atEnd(state.doc).head;

/** Behind the last word there is nothing to delete. Browsers would take back the line that was just begun there. */
const NothingBehind = Extension.create({
  name: 'nothingBehind',
  addKeyboardShortcuts: () => ({ Delete: isAtEnd, 'Mod-Delete': isAtEnd }),
});

const lettersOf = (leaf: Node): string => leaf.type.spec.toText?.({ node: leaf }) ?? '';
const wordsIn = (doc: Node): string => doc.textBetween(0, doc.content.size, '', lettersOf);

/**
 * A mention takes one place in a text, and as many as its name has letters where it comes back as plain words. So does a new line
 * within a paragraph, and two where it comes back as the end of one paragraph and the start of the next.
 */
const placesMissing = (node: Node): number => {
  if (node.type.name === 'hardBreak') return 1;
  return node.isLeaf && !node.isText ? Math.max(0, lettersOf(node).length - 1) : 0;
};

/** The editor hears of a key that moves the caret a little later, when the page may be gone. */
function caretOf(view: EditorView): number {
  const { focusNode, focusOffset = 0 } = document.getSelection() ?? {};
  const { doc, selection } = view.state;
  const isHere = focusNode && view.dom.contains(focusNode);
  const head = isHere ? view.posAtDOM(focusNode, focusOffset) : selection.head;
  let caret = head;
  doc.nodesBetween(0, head, (node) => {
    caret += placesMissing(node);
  });
  return caret;
}

function selectionAt(doc: Node, caret: number): Selection {
  let head = caret;
  doc.descendants((node, at) => {
    if (at < head) head -= placesMissing(node);
  });
  return Selection.near(doc.resolve(Math.min(head, doc.content.size)), -1);
}

/**
 * The next letter goes where the text was left, also with its screen, and to its end for whoever comes to it anew by other means
 * than a click. The browser would begin in front of it until the next frame. As an extension, for the fields have handlers of
 * their own beside it.
 */
const FocusWhereLeft = Extension.create({
  name: 'focusWhereLeft',
  addProseMirrorPlugins() {
    let isEntered = false;
    const whereLeft = ({ dom, state: { doc, selection } }: EditorView): Selection | undefined => {
      const caret = caretLeft(dom);
      if (caret !== undefined) return selectionAt(doc, caret);
      return selection.eq(Selection.atStart(doc)) ? Selection.atEnd(doc) : undefined;
    };
    const show = (view: EditorView) => !view.isDestroyed && view.dispatch(view.state.tr.scrollIntoView());
    const enter = (view: EditorView): void => {
      const selection = isEntered ? undefined : whereLeft(view);
      if (selection) {
        view.dispatch(view.state.tr.setSelection(selection));
        // A browser that leads here by Tab goes on to show the start of the text.
        requestAnimationFrame(() => show(view));
      }
      isEntered = true;
      view.focus();
    };
    const press = () => {
      isEntered = true;
    };
    // Just after it got the focus the editor takes a caret at the start for the browser's doing, and puts it back.
    const lead = (view: EditorView, { key }: KeyboardEvent): void => {
      if (key === 'Home') Object.assign(Reflect.get(view, 'input'), { lastFocus: 0 });
    };
    return [
      new Plugin({
        props: { handleDOMEvents: { mousedown: press, keydown: lead, focus: enter } },
        view(view) {
          nameEditor(view.dom, { caret: () => caretOf(view), text: () => wordsIn(view.state.doc) });
          return {};
        },
      }),
    ];
  },
});

/** Returns whether the press was above or behind the block of text next to it. */
function pressBeside(view: EditorView, { clientX, clientY, shiftKey }: MouseEvent): boolean {
  const found = view.posAtCoords({ left: clientX, top: clientY });
  if (!found || shiftKey) return false;
  const { doc, tr } = view.state;
  const { $head } = Selection.near(doc.resolve(found.pos));
  const block = $head.parent.isTextblock && view.nodeDOM($head.before());
  if (!(block instanceof Element)) return false;
  const { top: first, right } = block.getBoundingClientRect();
  const left = Math.min(clientX, right - 1);
  const top = Math.max(clientY, first + 1);
  const place = (left !== clientX || top !== clientY) && view.posAtCoords({ left, top });
  if (!place) return false;
  view.dispatch(tr.setSelection(Selection.near(doc.resolve(place.pos), -1)));
  // The editor may not have heard yet where the browser has put the caret: then it sees no change.
  view.focus();
  return true;
}

/**
 * Just above the first line some browsers put the caret in front of the whole text, and behind or between the entries of a list in
 * front of one. Whoever presses there means that place in the line, also by the right button, to paste there.
 */
const PressBeside = Extension.create({
  name: 'pressBeside',
  addProseMirrorPlugins: () => [
    new Plugin({
      props: {
        handleClick: (view, _, event) => pressBeside(view, event),
        handleDOMEvents: {
          contextmenu(view, event) {
            if (document.getSelection()?.isCollapsed) pressBeside(view, event);
            return false;
          },
        },
      },
    }),
  ],
});

/** An editor that is not on the page after so long never will be. */
const ABANDONED_MS = 10_000;

/**
 * TipTap destroys an editor that is not on the page a millisecond after it was made. React may take a third of a second
 * longer to show what was loaded on demand, so the editor passes for destroyed until then.
 */
function useLateShow() {
  const isShown = useRef(false);
  const show = useRef<() => void>(undefined);
  useInsertionEffect(() => {
    isShown.current = true;
    show.current?.();
  }, []);
  return (editor: Editor): void => {
    if (isShown.current) return;
    Object.defineProperty(editor, 'isDestroyed', { value: true, configurable: true });
    const revive = () => Reflect.deleteProperty(editor, 'isDestroyed');
    const timer = setTimeout(() => revive() && editor.destroy(), ABANDONED_MS);
    show.current = () => {
      clearTimeout(timer);
      revive();
    };
  };
}

/** A text that can be formatted: what all such fields of the house share. */
export function useEditorBase({
  label,
  content,
  placeholder = '',
  kit,
  extensions = [],
  limit,
  className,
  onChange,
  onPaste,
  editorProps,
  ...rest
}: EditorBaseOptions): Editor {
  const shownPlaceholder = useRef(placeholder);
  const keepUntilShown = useLateShow();
  const editor = useEditor({
    ...rest,
    injectCSS: false,
    extensions: [
      StarterKit.configure({
        // It would add a line below lists, which then is part of the text.
        trailingNode: false,
        listKeymap: false,
        underline: false,
        ...kit,
        bulletList: false,
        orderedList: false,
        link: kit?.link !== false && {
          openOnClick: false,
          isAllowedUri: isLinkTarget,
          shouldAutoLink: isAddress,
          ...kit?.link,
        },
      }),
      LinkTargets,
      BehindLink,
      OwnAddress,
      Pasted,
      FocusWhereLeft,
      PressBeside,
      BulletedList,
      NumberedList,
      TypedMarks,
      TypedOver,
      RedoAlone,
      LeaveSelection,
      NothingBehind,
      ListKeys,
      // Without entries that can be indented the key leads on.
      ...(kit?.listItem === false ? [] : [TabInList]),
      Placeholder.configure({ placeholder: () => shownPlaceholder.current }),
      ...(limit ? [characterLimit(limit)] : []),
      ...extensions,
    ],
    enableInputRules: [...TYPED_BLOCKS, TypedMarks, ...extensions],
    enablePasteRules: ['link'],
    content,
    editorProps: {
      handlePaste: onPaste,
      clipboardTextSerializer: plainText,
      transformPastedText: withLineEnds,
      ...editorProps,
      attributes: {
        role: 'textbox',
        'aria-multiline': 'true',
        'aria-label': label,
        class: cn(TEXT, className),
        ...(editorProps?.attributes as object),
      },
    },
    onCreate({ editor }) {
      onChange?.(editor);
      keepUntilShown(editor);
    },
    onUpdate: ({ editor }) => onChange?.(editor),
  });

  useEffect(() => {
    if (shownPlaceholder.current === placeholder) return;
    shownPlaceholder.current = placeholder;
    // An empty step has it drawn.
    editor.view.dispatch(editor.state.tr);
  }, [editor, placeholder]);

  return editor;
}

/** Begins with another text, which nobody can undo into the one before. */
export function replaceDocument(editor: Editor, content: Content, parseOptions: ParseOptions): void {
  const { schema, state } = editor;
  const doc = createDocument(content, schema, parseOptions);
  const selection = Selection.atEnd(doc);
  editor.view.updateState(EditorState.create({ doc, plugins: state.plugins, selection }));
  // An empty step tells everyone who watches the editor.
  editor.view.dispatch(editor.state.tr);
}
