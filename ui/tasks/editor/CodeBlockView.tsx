/*
 * Draws a code block within the TipTap editor: the code, line numbers beside it if wanted, and a
 * toolbar that appears on hover or focus. Text and language belong to the document's node, and
 * choosing a language changes that node through updateAttributes. Wrapping and line numbers are
 * preferences kept outside the node, so switching them leaves the description's content as it is.
 */
import { NodeViewContent, type NodeViewProps, NodeViewWrapper, useEditorState } from '@tiptap/react';
import { Check, ChevronDown, Copy, Settings2 } from 'lucide-react';
import { useMemo, useState } from 'react';
import {
  cn,
  IconButton,
  Popover,
  PopoverContent,
  PopoverTrigger,
  SearchList,
  Switch,
  useCopy,
} from '../../core/controls';
import { codeLanguageLabel, codeLanguages, detectCodeLanguage } from './code-languages';
import { setCodeBlockPrefs, useCodeBlockPrefs } from './code-prefs';

/** Stands for no language among the choices. */
const AUTO = '';

/**
 * Auto detect comes first and has the empty text as its value, because the list works with strings
 * while the node holds null. CodeBlockView translates between the two in both directions.
 */
const CHOICES = [
  { value: AUTO, label: 'Auto detect', isDefault: true },
  ...codeLanguages.map(([value, label]) => ({ value, label })),
];

interface LanguagePickerProps {
  language: string;
  /**
   * Separate from language, since a block on auto detect shows the detected language here while
   * language stays empty.
   */
  label: string;
  disabled: boolean;
  onChange(language: string): void;
}

/**
 * Preventing the default of onCloseAutoFocus keeps the closing popover from putting focus on its
 * button, so that the caret can go back to the code.
 */
function LanguagePicker({ language, label, disabled, onChange }: LanguagePickerProps) {
  // Held here so that choosing a language can close the popover.
  const [isOpen, setOpen] = useState(false);
  return (
    <Popover open={isOpen} onOpenChange={setOpen}>
      <PopoverTrigger>
        <button
          type="button"
          title={disabled ? undefined : 'Code language'}
          disabled={disabled}
          className="inline-flex h-7 items-center gap-1 rounded-md px-2 text-xs text-quiet transition-colors enabled:hover:bg-black/5 enabled:hover:text-ink aria-expanded:bg-black/5"
        >
          {label}
          {!disabled && <ChevronDown className="size-3" />}
        </button>
      </PopoverTrigger>
      <PopoverContent
        align="end"
        aria-label="Code language"
        onCloseAutoFocus={(event) => event.preventDefault()}
        className="flex w-55 flex-col"
      >
        <SearchList
          label="Code language"
          placeholder="Search languages…"
          nothing="No match."
          choices={() => CHOICES}
          value={language}
          onChoose={(chosen) => {
            setOpen(false);
            onChange(chosen);
          }}
        />
      </PopoverContent>
    </Popover>
  );
}

/**
 * The keys are the names of the preferences and their order is that of the switches. A further
 * entry gives a further switch, provided that the preferences have a field of that name.
 */
const SETTINGS = { wrap: 'Wrap lines', lineNumbers: 'Show line numbers' } as const;

function CodeSettings() {
  const prefs = useCodeBlockPrefs();
  // Object.keys is typed as plain strings. The cast is needed to look up prefs and SETTINGS by
  // name.
  const names = Object.keys(SETTINGS) as (keyof typeof SETTINGS)[];
  return (
    <Popover>
      <PopoverTrigger>
        <IconButton size="sm" label="Code block settings">
          <Settings2 className="size-3.5" />
        </IconButton>
      </PopoverTrigger>
      <PopoverContent
        align="end"
        aria-label="Code block settings"
        onCloseAutoFocus={(event) => event.preventDefault()}
        className="w-50"
      >
        {names.map((name) => (
          <Switch
            key={name}
            checked={prefs[name]}
            onChange={(event) => setCodeBlockPrefs({ [name]: event.currentTarget.checked })}
            className="h-8 flex-row-reverse justify-between rounded-md px-2 hover:bg-hover"
          >
            {SETTINGS[name]}
          </Switch>
        ))}
      </PopoverContent>
    </Popover>
  );
}

/**
 * Set on the element around both the numbers and the code. They need the same font size and line
 * height, or the numbers drift away from their lines.
 */
const CODE = 'font-mono text-sm leading-[1.65]';

/** A block of code in a description, with its language and tools in the corner. */
export function CodeBlockView({ node, editor, updateAttributes }: NodeViewProps) {
  // Asked through useEditorState so that the picker follows the editor when it changes between
  // reading and writing.
  const isEditable = useEditorState({ editor, selector: () => editor.isEditable });
  const { wrap, lineNumbers } = useCodeBlockPrefs();
  const code = node.textContent;
  const language: string | null = node.attrs.language;
  // Detection runs only without a chosen language, and again only when the code or that choice
  // changes. The result serves the label alone and is not written to the node, so the block stays
  // on auto detect as its code changes.
  const detected = useMemo(() => (language ? undefined : detectCodeLanguage(code)), [code, language]);
  const automatic = detected ? `Auto · ${codeLanguageLabel(detected)}` : 'Auto detect';
  const { isCopied, copy } = useCopy(code, 1400);
  // One line break at the end is not counted: a and b with a break after each give 2 lines, not 3.
  // Empty code still gives one line, numbered 1. Only the numbers use this; the copied text keeps
  // its break.
  const lines = code.replace(/\n$/, '').split('\n');

  return (
    <NodeViewWrapper className="group/code relative rounded-lg border border-line bg-sunken">
      {/* Anyone who presses them in the middle of the code has the caret back in its place. */}
      <div
        role="toolbar"
        aria-label="Code"
        contentEditable={false}
        onMouseDown={(event) => event.preventDefault()}
        className="absolute top-1 right-1 z-sticky flex items-center rounded-md bg-sunken opacity-0 transition-opacity select-none group-hover/code:opacity-100 focus-within:opacity-100 has-aria-expanded:opacity-100"
      >
        <LanguagePicker
          language={language ?? AUTO}
          label={language ? codeLanguageLabel(language) : automatic}
          disabled={!isEditable}
          onChange={(chosen) => updateAttributes({ language: chosen || null })}
        />
        <CodeSettings />
        <IconButton size="sm" label="Copy code" title={isCopied ? 'Copied' : 'Copy code'} onClick={copy}>
          {isCopied ? <Check className="size-3.5 text-brand" /> : <Copy className="size-3.5" />}
        </IconButton>
      </div>
      <div className={cn(CODE, 'flex gap-3 overflow-x-auto px-3 py-2.5')}>
        {lineNumbers && (
          <div
            aria-hidden
            contentEditable={false}
            className="shrink-0 text-right whitespace-pre! text-mute select-none"
          >
            {lines.map((_, at) => at + 1).join('\n')}
          </div>
        )}
        <NodeViewContent
          spellCheck={false}
          className={cn('min-w-0 flex-1', wrap ? 'wrap-anywhere whitespace-pre-wrap!' : 'whitespace-pre!')}
        />
      </div>
    </NodeViewWrapper>
  );
}
