/*
 * Draws a row of formatting buttons from a table and holds no state of its own. The parent passes
 * in which formats are active, and a click hands the format's name back through `onFormat`; the
 * pressed look follows once the parent renders again with new states.
 */
import {
  Bold,
  Code,
  Italic,
  Link,
  List,
  ListOrdered,
  type LucideIcon,
  Strikethrough,
  TextQuote,
} from 'lucide-react';
import { Fragment } from 'react';
import { IconButton } from '../controls';
import type { Format, FormatStates } from './formats';

/**
 * Each inner list is a group, with a divider drawn before every group but the first. A group's
 * first format serves as its React key, so no format may stand twice. The shortcuts are mere label
 * text: no key is handled here.
 */
const TOOLS: readonly (readonly [format: Format, label: string, Icon: LucideIcon])[][] = [
  [
    ['bold', 'Bold (Ctrl/Cmd+B)', Bold],
    ['italic', 'Italic (Ctrl/Cmd+I)', Italic],
    ['strike', 'Strikethrough', Strikethrough],
  ],
  [['link', 'Link', Link]],
  [
    ['ol', 'Ordered list', ListOrdered],
    ['ul', 'Bulleted list', List],
    ['quote', 'Blockquote', TextQuote],
  ],
  [['code', 'Inline code', Code]],
];

interface FormattingToolbarProps {
  /**
   * Looked up by format for `aria-pressed`, which also drives the highlight through the
   * `aria-pressed:` classes.
   */
  active: FormatStates;
  disabled: boolean;
  onFormat(format: Format): void;
}

export function FormattingToolbar({ active, disabled, onFormat }: FormattingToolbarProps) {
  return (
    <div
      role="toolbar"
      aria-label="Formatting"
      className="flex h-9 items-center gap-0.5 border-b border-line px-2"
    >
      {TOOLS.map((group, index) => (
        <Fragment key={group[0]?.[0]}>
          {index > 0 && <span className="mx-1 h-4 w-px bg-line" />}
          {group.map(([format, label, Icon]) => (
            <IconButton
              key={format}
              size="sm"
              label={label}
              aria-pressed={active[format]}
              disabled={disabled}
              // The text keeps the focus and its selection.
              onMouseDown={(event) => event.preventDefault()}
              onClick={() => onFormat(format)}
              className="aria-pressed:bg-selected aria-pressed:text-ink"
            >
              <Icon className="size-4" />
            </IconButton>
          ))}
        </Fragment>
      ))}
    </div>
  );
}
