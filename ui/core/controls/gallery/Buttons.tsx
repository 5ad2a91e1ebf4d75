/*
 * Draws a table of button looks, one row for each variant and one column for each state, and below
 * it a strip of sizes, icon buttons and a button with a tooltip. The pointer, pressed and focus
 * looks are painted on with classes, so they stand side by side without being touched, while
 * working and disabled go through the button's own props. No state is kept and no button has a
 * click handler.
 */
import { Coffee, Ellipsis, Phone, Plus, Search } from 'lucide-react';
import { Button, IconButton } from '../Button';
import { cn } from '../cn';
import { Tooltip } from '../Tooltip';

/**
 * The order here is that of the columns, for headings and cells alike. The grid below is written
 * for six columns, so a seventh state would need repeat(7,auto) or its cells would slip into the
 * next row.
 */
const STATES = ['Rest', 'Pointer over', 'Pressed', 'Focus', 'Working', 'Disabled'] as const;
const FOCUS = 'outline-2 outline-offset-2 outline-brand';

/** What the pointer would bring about. */
const ROWS = [
  { variant: 'primary', text: 'New task', over: 'bg-brand-pressed', pressed: 'bg-brand-pressed' },
  {
    variant: 'outline',
    text: 'Today',
    over: 'border-edge-hover bg-sunken',
    pressed: 'border-edge-hover bg-hover',
  },
  { variant: 'quiet', text: 'Filter', over: 'bg-black/5 text-ink', pressed: 'bg-black/8 text-ink' },
  { variant: 'danger', text: 'Delete task', over: 'bg-danger-pressed', pressed: 'bg-danger-pressed' },
] as const;

/**
 * A cell in the outline row under Pressed gets 'border-edge-hover bg-hover'; under Rest every test
 * is false, so no class is added. Keys repeat from one row to the next, which React accepts
 * because each row is an array of its own.
 */
export function Buttons() {
  return (
    <>
      <div className="grid w-fit grid-cols-[repeat(6,auto)] items-center justify-items-start gap-x-7 gap-y-3.5">
        {STATES.map((state) => (
          <span key={state} className="text-xs text-faint">
            {state}
          </span>
        ))}
        {ROWS.map(({ variant, text, over, pressed }) =>
          STATES.map((state) => (
            <Button
              key={state}
              variant={variant}
              working={state === 'Working'}
              disabled={state === 'Disabled'}
              className={cn(
                state === 'Pointer over' && over,
                state === 'Pressed' && pressed,
                state === 'Focus' && FOCUS,
              )}
            >
              {text}
            </Button>
          )),
        )}
      </div>
      <div className="mt-6 flex flex-wrap items-center gap-3">
        <Button variant="outline" size="sm">
          Small
        </Button>
        <Button variant="outline">Normal</Button>
        <Button variant="outline" size="lg">
          Large
        </Button>
        <Divider />
        <IconButton label="Search">
          <Search />
        </IconButton>
        <IconButton label="Start a call">
          <Phone />
        </IconButton>
        <IconButton label="Quick actions" className="bg-black/5 text-ink">
          <Ellipsis />
        </IconButton>
        <Divider />
        <Button variant="outline" className="rounded-full">
          <Coffee className="size-3.5 text-quiet" />
          Break
        </Button>
        <Tooltip text="New task" keys="C">
          <Button>
            <Plus />
            New task
            <kbd className="ml-0.5 grid h-4.5 min-w-4.5 place-items-center rounded-sm bg-black/16 font-sans text-2xs">
              C
            </kbd>
          </Button>
        </Tooltip>
      </div>
    </>
  );
}

const Divider = () => <span className="mx-2 h-5 w-px bg-line" />;
