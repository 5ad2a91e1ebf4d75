import { Check, Search } from 'lucide-react';
import { DropdownMenu as Kit } from 'radix-ui';
import {
  type ComponentProps,
  createContext,
  type KeyboardEvent,
  type ReactElement,
  type ReactNode,
  useContext,
  useRef,
} from 'react';
import { CheckMark } from './Checkbox';
import { cn } from './cn';
import { CONTAINED, FLOATING, type OpenProps, useOpenLayer } from './floating';
import { KeyCap } from './KeyCap';

/** The kit has an item of its own for each kind of menu; an entry takes that of the menu in which it stands. */
export const ItemOfMenu = createContext(Kit.Item);

interface MenuRowProps extends ComponentProps<'button'> {
  icon?: ReactNode;
  /** A key that chooses the row while its menu is open; a longer text only names the keys that do the same. */
  keys?: string;
  chosen?: boolean;
  danger?: boolean;
  /** A small word at the end of the row, such as a count. */
  detail?: ReactNode;
}

/** A row that looks like an entry of a menu, for lists inside a popover. */
export function MenuRow({ icon, keys, chosen, danger, detail, className, children, ...rest }: MenuRowProps) {
  return (
    <button
      type="button"
      {...rest}
      data-keys={keys}
      className={cn(
        'ring-inside flex min-h-8 w-full items-center gap-2.5 rounded-md px-2 text-left text-sm transition-colors hover:bg-hover disabled:pointer-events-none disabled:text-mute data-disabled:pointer-events-none data-disabled:text-mute data-highlighted:bg-hover data-highlighted:outline-none',
        chosen && 'bg-hover font-medium',
        danger ? 'text-danger-ink' : '[:where(&>svg)]:text-quiet',
        className,
      )}
    >
      {icon}
      <span className="min-w-0 flex-1 truncate">{children}</span>
      {detail !== undefined && <span className="text-xs font-normal text-faint">{detail}</span>}
      {chosen && <Check className="size-3.5 stroke-[1.6px] text-brand" />}
      {keys && <KeyCap>{keys}</KeyCap>}
    </button>
  );
}

/** The kit chooses the entry that has the focus. To a button the blank between two words that look for one would be a press. */
const onKeyUp = (event: KeyboardEvent) => event.preventDefault();

interface MenuItemProps extends Omit<MenuRowProps, 'onSelect'> {
  /** The menu closes after it, unless it prevents the default. */
  onSelect(event: Event): void;
}

export function MenuItem({ onSelect, disabled, chosen, ...rest }: MenuItemProps) {
  const Item = useContext(ItemOfMenu);
  const role = chosen === undefined ? 'menuitem' : 'menuitemradio';
  return (
    <Item asChild onSelect={onSelect} disabled={disabled}>
      <MenuRow {...rest} chosen={chosen} role={role} aria-checked={chosen} onKeyUp={onKeyUp} />
    </Item>
  );
}

interface MenuCheckboxProps extends Omit<MenuRowProps, 'onSelect' | 'chosen'> {
  checked: boolean;
  onToggle(): void;
}

/** One of several entries that can be ticked together. The menu stays open. */
export function MenuCheckbox({ checked, onToggle, icon, ...rest }: MenuCheckboxProps) {
  const Item = useContext(ItemOfMenu);
  const toggle = (event: Event) => {
    event.preventDefault();
    onToggle();
  };
  const box = (
    <>
      <CheckMark checked={checked} />
      {icon}
    </>
  );
  return (
    <Item asChild onSelect={toggle}>
      <MenuRow {...rest} icon={box} role="menuitemcheckbox" aria-checked={checked} onKeyUp={onKeyUp} />
    </Item>
  );
}

interface MenuSearchProps extends Omit<ComponentProps<'input'>, 'value' | 'onChange'> {
  value: string;
  onChange(text: string): void;
}

/** A field that narrows the rows below it. The focus stays in it: see `useListCursor`. */
export function MenuSearch({ onChange, ...rest }: MenuSearchProps) {
  return (
    <label className="mb-1 flex h-8.5 shrink-0 items-center gap-2 border-b border-line px-2 text-faint">
      <Search className="size-4 shrink-0" />
      <input
        role="combobox"
        aria-expanded
        {...rest}
        onChange={(event) => onChange(event.currentTarget.value)}
        className="min-w-0 flex-1 text-sm text-ink outline-none"
      />
    </label>
  );
}

export function MenuCaption({ children }: { children: ReactNode }) {
  return <p className="px-2 pt-1.5 pb-1 text-xs text-faint">{children}</p>;
}

/** What there is to know about the choice, under its rows. */
export function MenuNote({ children }: { children: ReactNode }) {
  return <p className="mt-1 border-t border-line px-2 pt-1.5 pb-1 text-xs text-faint">{children}</p>;
}

export function MenuSeparator() {
  return <hr className="my-1 border-line" />;
}

export function pressRowOfKey(event: KeyboardEvent<HTMLElement>) {
  if (event.ctrlKey || event.metaKey || event.altKey) return;
  const rows = event.currentTarget.querySelectorAll<HTMLElement>('[data-keys]:not([data-disabled])');
  const row = [...rows].find((one) => one.dataset.keys?.toLowerCase() === event.key.toLowerCase());
  if (!row) return;
  event.preventDefault();
  row.click();
}

export const PANEL = cn(FLOATING, 'min-w-49 p-1');

interface MenuProps
  extends OpenProps,
    Pick<ComponentProps<typeof Kit.Content>, 'align' | 'side' | 'className' | 'children'> {
  /** The button that opens it. */
  trigger: ReactElement;
}

/** Alt+↓ leads to the next chat. The kit leaves an event that counts as used; the browser's own stays unused, for the screen. */
function leaveToScreen(event: KeyboardEvent): void {
  if (event.altKey) event.defaultPrevented = true;
}

/** A press beside it closes it and does what it is for, as another chat opens: whoever writes on means what they pressed. */
export function Menu({ trigger, open, onOpenChange, className, ...panel }: MenuProps) {
  // A press opens the menu without giving the focus to its button.
  const opener = useRef<HTMLButtonElement>(null);
  return (
    <Kit.Root modal={false} {...useOpenLayer({ open, onOpenChange }, opener)}>
      <Kit.Trigger asChild ref={opener} onKeyDown={leaveToScreen}>
        {trigger}
      </Kit.Trigger>
      <Kit.Portal>
        <Kit.Content
          loop
          align="start"
          sideOffset={4}
          collisionPadding={8}
          {...panel}
          {...CONTAINED}
          onKeyDown={pressRowOfKey}
          className={cn(PANEL, className)}
        />
      </Kit.Portal>
    </Kit.Root>
  );
}
