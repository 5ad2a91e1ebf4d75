/*
 * Frames a Tiptap editor with a toolbar whose buttons act on the editor directly. A table
 * describes the tools; each button reads its pressed state from the editor and, on a click, runs
 * the tool's command there. The caller creates and owns the editor, whose extensions must supply
 * the commands and names used in the table.
 */
import { type ChainedCommands, type Editor, EditorContent, useEditorState } from '@tiptap/react';
import { Bold, Italic, List, ListOrdered, type LucideIcon, RemoveFormatting } from 'lucide-react';
import { cn, IconButton } from '../controls';

interface Tool {
  label: string;
  Icon: LucideIcon;
  /** The mark or node that is on while the button is pressed. */
  format?: string;
  /**
   * Only adds steps to the chain and returns it; the button has already put `focus()` in front and
   * calls `run()` afterwards, so a tool must not run it itself.
   */
  use(chain: ChainedCommands): ChainedCommands;
}

/**
 * Labels double as React keys, a group taking that of its first tool, so they must stay unique.
 */
const TOOLS: Tool[][] = [
  [
    { label: 'Bold', Icon: Bold, format: 'bold', use: (chain) => chain.toggleBold() },
    { label: 'Italic', Icon: Italic, format: 'italic', use: (chain) => chain.toggleItalic() },
  ],
  [
    {
      label: 'Numbered list',
      Icon: ListOrdered,
      format: 'orderedList',
      use: (chain) => chain.toggleOrderedList(),
    },
    {
      label: 'Bulleted list',
      Icon: List,
      format: 'bulletList',
      use: (chain) => chain.toggleBulletList(),
    },
  ],
  [
    {
      label: 'Remove formatting',
      Icon: RemoveFormatting,
      // Marks such as bold go first, then lists and other blocks become plain paragraphs, all in
      // one transaction. Having no `format`, this button never shows as pressed.
      use: (chain) => chain.unsetAllMarks().clearNodes(),
    },
  ],
];

function ToolButton({ editor, tool: { label, Icon, format, use } }: { editor: Editor; tool: Tool }) {
  // Subscribes to the editor, so the button renders again when its own result changes, not at
  // every keystroke. Undefined leaves `aria-pressed` out altogether, which marks a plain button
  // instead of a toggle that is off.
  const isOn = useEditorState({ editor, selector: () => (format ? editor.isActive(format) : undefined) });
  return (
    <IconButton
      label={label}
      size="sm"
      aria-pressed={isOn}
      className="aria-pressed:bg-selected aria-pressed:text-ink"
      // The text keeps the focus and its selection.
      onMouseDown={(event) => event.preventDefault()}
      onClick={() => use(editor.chain().focus()).run()}
    >
      <Icon />
    </IconButton>
  );
}

/** A text with its tools above it. The classes are those of the frame around both, in which a longer text scrolls. */
export function RichTextField({ editor, className }: { editor: Editor; className?: string }) {
  return (
    <div
      className={cn(
        'flex flex-col rounded-lg border border-edge bg-surface transition-colors focus-within:border-quiet',
        className,
      )}
    >
      <div
        role="toolbar"
        aria-label="Formatting"
        className="flex shrink-0 divide-x divide-line border-b border-line py-1"
      >
        {TOOLS.map((group) => (
          <span key={group[0]?.label} className="flex gap-0.5 px-1.5">
            {group.map((tool) => (
              <ToolButton key={tool.label} editor={editor} tool={tool} />
            ))}
          </span>
        ))}
      </div>
      <EditorContent editor={editor} className="scroll-y min-h-0" />
    </div>
  );
}
