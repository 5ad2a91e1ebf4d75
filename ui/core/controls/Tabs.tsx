import { Tabs as Kit } from 'radix-ui';
import type { ReactNode } from 'react';
import { cn } from './cn';

export interface Tab<V extends string> {
  value: V;
  label: string;
  icon?: ReactNode;
  count?: ReactNode;
}

interface TabsProps<V extends string> {
  label: string;
  /** `views` of a page are underlined; the `filter` of a list is a white pill. */
  look: 'views' | 'filter';
  tabs: readonly Tab<V>[];
  value: V;
  onChange(value: NoInfer<V>): void;
  /** The id of what shows the chosen one, which takes `tabPanel`. */
  panel?: string;
  className?: string;
}

const LOOKS = {
  views: {
    row: 'gap-6 border-b border-line',
    tab: '-mb-px h-9 gap-2 border-b-2 border-transparent data-[state=active]:border-ink',
  },
  filter: {
    row: 'w-fit max-w-full rounded-md bg-ground p-0.5',
    tab: 'h-7 gap-1.5 rounded-[5px] px-2.5 data-[state=active]:bg-surface data-[state=active]:shadow-sm',
  },
};

/** For the element that shows what belongs to the chosen tab: a screen reader calls it by the tab's name. */
export const tabPanel = (id: string, value: string) => ({
  id,
  role: 'tabpanel',
  'aria-labelledby': `${id}-${value}`,
});

/** The row of tabs alone; the screen draws what belongs to the chosen one. */
export function Tabs<V extends string>({
  label,
  look,
  tabs,
  value,
  onChange,
  panel,
  className,
}: TabsProps<V>) {
  return (
    <Kit.Root value={value} onValueChange={(next) => onChange(next as V)} asChild>
      <Kit.List
        aria-label={label}
        className={cn('flex text-sm', LOOKS[look].row, className)}
        // The tab has the focus by now, or a field of what it has just shown, from which the browser would take it back.
        onMouseDown={(event) => event.preventDefault()}
      >
        {tabs.map((tab) => (
          <Kit.Trigger
            key={tab.value}
            value={tab.value}
            id={panel && `${panel}-${tab.value}`}
            aria-controls={tab.value === value ? panel : undefined}
            className={cn(
              'flex min-w-0 items-center whitespace-nowrap text-quiet hover:text-ink data-[state=active]:font-medium data-[state=active]:text-ink',
              LOOKS[look].tab,
            )}
          >
            {tab.icon}
            {/* The bold label below it, which nobody sees, keeps its place when it is chosen. */}
            <span
              data-label={tab.label}
              className="grid min-w-0 after:invisible after:h-0 after:overflow-hidden after:font-medium after:content-[attr(data-label)/'']"
            >
              <span className="truncate">{tab.label}</span>
            </span>
            {tab.count !== undefined && <span className="text-xs font-normal text-faint">{tab.count}</span>}
          </Kit.Trigger>
        ))}
      </Kit.List>
    </Kit.Root>
  );
}
