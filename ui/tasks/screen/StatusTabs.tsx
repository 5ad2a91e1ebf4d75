/*
 * Offers one tab for each status, in the order of COLUMNS, after a tab for all, with totals taken
 * from the sections. The chosen tab lives in the shared view.
 */
import { Tabs } from '../../core/controls';
import { COLUMNS } from '../data/board/state';
import { statusLabels } from '../data/status';
import { StatusIcon } from '../glyphs';
import { AnimatedSwap } from '../pieces/AnimatedSwap';
import { totalOf } from './sections';
import type { Lists } from './use-lists';
import { changeView, useView } from './view';

/**
 * Keyed by the number itself, so that the swap is tied to a change of the total.
 */
const count = (total: number) => <AnimatedSwap swapKey={total}>{total}</AnimatedSwap>;

export function StatusTabs({ sections }: Pick<Lists, 'sections'>) {
  const tab = useView((view) => view.tab);
  const statuses = COLUMNS.map((status) => ({
    value: status,
    label: statusLabels[status],
    icon: <StatusIcon status={status} size={13} />,
    count: count(totalOf(sections, status)),
  }));
  return (
    <Tabs
      label="Status"
      look="filter"
      className="sliding-tabs"
      tabs={[{ value: 'all', label: 'All', count: count(totalOf(sections)) }, ...statuses]}
      value={tab}
      onChange={(next) => changeView({ tab: next })}
    />
  );
}
