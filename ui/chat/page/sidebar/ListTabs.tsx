/*
 * Draws a controlled row of filter tabs: the chosen one comes in through `value`, a press goes out
 * through `onChange`, and no choice is held here. The chosen trigger names itself as a CSS anchor,
 * and the list's `after` line takes its place from the centre of that anchor, less 7px for half of
 * its own width.
 */
import { Tabs as Kit } from 'radix-ui';
import type { ListTab } from './sections';

/**
 * Serves as key, value and label at once. The cast to `ListTab` below holds because the triggers
 * are made from this array.
 */
const TABS: readonly ListTab[] = ['All', 'Unread', 'Pinned', 'Muted'];

interface ListTabsProps {
  value: ListTab;
  onChange(tab: ListTab): void;
}

/** The line below the chosen tab slides there. */
export const ListTabs = ({ value, onChange }: ListTabsProps) => (
  <Kit.Root value={value} onValueChange={(tab) => onChange(tab as ListTab)} asChild>
    <Kit.List
      aria-label="Filter"
      className="relative flex h-10 shrink-0 gap-1 px-2 text-sm after:absolute after:bottom-1 after:left-[calc(anchor(--chosen-tab_center)-7px)] after:h-0.5 after:w-3.5 after:rounded-full after:bg-brand after:transition-[left] after:duration-base"
    >
      {TABS.map((tab) => (
        <Kit.Trigger
          key={tab}
          value={tab}
          aria-controls={undefined}
          className="ring-inside rounded-md px-2 whitespace-nowrap text-quiet transition-colors hover:text-ink data-[state=active]:font-medium data-[state=active]:text-ink data-[state=active]:[anchor-name:--chosen-tab]"
        >
          {tab}
        </Kit.Trigger>
      ))}
    </Kit.List>
  </Kit.Root>
);
