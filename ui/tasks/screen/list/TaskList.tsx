import { type ReactNode, useCallback, useMemo, useRef, useState } from 'react';
import { useOptionalAuthContext } from '../../../core/session';
import { useNow } from '../../../core/time';
import type { Task } from '../../data/records';
import { type TaskUiStatus, taskDisplayId } from '../../data/status';
import { shownToday } from '../../data/times';
import type { TaskProperty } from '../display';
import { createdOf } from './cells';
import { GroupHead } from './GroupHead';
import {
  findRow,
  heightOf,
  LINE,
  type PlacedGroup,
  type PlacedRow,
  placeGroups,
  rowsBetween,
  type TaskGroup,
} from './layout';
import { RowStatusMenu } from './RowStatusMenu';
import { TaskRow } from './TaskRow';
import { useRowKeys } from './use-row-keys';
import { useRowMotion } from './use-row-motion';
import { type Part, useVisiblePart } from './use-visible-part';

interface TaskListProps {
  groups: readonly TaskGroup[];
  /** What a row shows. */
  display: readonly TaskProperty[];
  /** Off where all tasks are of one project. */
  showProject?: boolean;
  checkedIds: ReadonlySet<number>;
  /** The task that lies open over the list. */
  selectedTaskId?: number;
  /** A task that has just changed. */
  flashId?: number;
  /** Further tasks are on their way; they do not move when they come. */
  isLoadingMore?: boolean;
  /** As long as these three stay the same, a row is drawn anew only when its own task changes. */
  onTaskClick(task: Task): void;
  onStatusChange(task: Task, to: TaskUiStatus): void;
  onToggleCheck(task: Task, isRange: boolean): void;
}

/** How many letters of the usual width are as wide as an id. */
const lettersIn = (id: string): number => id.length + (id.match(/[MW]/g)?.length ?? 0) / 2;

/** So wide that every id and date has room, and the columns begin at the same place in every row. */
function columnWidths(groups: readonly TaskGroup[], today: number): object {
  const year = String(new Date(today).getFullYear());
  let longest = 3;
  const isOfAnother = (date: string | undefined) => Boolean(date && !date.startsWith(year));
  let isDueWide = false;
  let isCreatedWide = false;
  for (const { tasks } of groups)
    for (const task of tasks) {
      longest = Math.max(longest, lettersIn(taskDisplayId(task)));
      isDueWide ||= isOfAnother(task.end_time);
      isCreatedWide ||= isOfAnother(createdOf(task));
    }
  return {
    '--id-width': `${(longest * 0.62 + 0.6).toFixed(2)}em`,
    // "Mar 12", or "Jan 12, 2027".
    '--due-width': isDueWide ? '120px' : '84px',
    '--created-width': isCreatedWide ? '84px' : '52px',
  };
}

/** The rows of a group that are in sight, and the one with the focus wherever it is. */
function rowsToDraw(group: PlacedGroup, { from, to }: Part, focused: number | undefined): PlacedRow[] {
  const rows = rowsBetween(group, from, to);
  const held = focused && !rows.some(({ task }) => task.id === focused) && findRow([group], focused);
  if (!held) return rows;
  return held.top < from ? [held, ...rows] : [...rows, held];
}

/** The browser draws a long list in half the time when it knows that no row reaches beyond its place. */
const ROW_PLACE = 'task-row absolute inset-x-0 h-10 bg-surface contain-strict';

interface OpenMenu {
  id: number;
  /** At which it opens. */
  button: HTMLElement;
}

interface RowsProps extends TaskListProps {
  placed: readonly PlacedGroup[];
  /** Opens or closes a group. */
  onToggle(key: string): void;
}

function Rows({ placed, onToggle, ...props }: RowsProps) {
  const { groups, display, showProject = true, isLoadingMore = false } = props;
  const { checkedIds, selectedTaskId, flashId, onTaskClick, onStatusChange, onToggleCheck } = props;
  const list = useRef<HTMLDivElement>(null);
  const leaving = useRef<HTMLDivElement>(null);
  const today = shownToday(useNow());
  const widths = useMemo(() => columnWidths(groups, today), [groups, today]);
  const shiftZone = useOptionalAuthContext()?.profileData?.shifts?.[0]?.time_zone;
  const part = useVisiblePart(list);
  const focused = useRowKeys(list, placed);
  useRowMotion(list, leaving, placed, isLoadingMore);
  const [menu, setMenu] = useState<OpenMenu>();
  const onStatusMenu = useCallback((task: Task, button: HTMLElement) => setMenu({ id: task.id, button }), []);
  const context = useMemo(() => {
    const shown = new Set(display);
    if (!showProject) shown.delete('project');
    return { shown, today, shiftZone, onTaskClick, onStatusChange, onStatusMenu, onToggleCheck };
  }, [today, shiftZone, display, showProject, onTaskClick, onStatusChange, onStatusMenu, onToggleCheck]);

  const chosen = menu && findRow(placed, menu.id)?.task;

  return (
    <div
      ref={list}
      data-checking={checkedIds.size > 0 || undefined}
      className="task-list group/list relative overflow-clip rounded-lg border border-line"
      style={{ ...widths, height: heightOf(placed) + 2 * LINE }}
    >
      <div ref={leaving} aria-hidden />
      {placed.flatMap((group) => [
        <div
          key={group.key}
          data-key={group.key}
          className="task-row pointer-events-none absolute inset-x-0 z-sticky"
          style={{ top: group.top, height: group.height }}
        >
          {group.top > 0 && <hr className="absolute inset-x-0 -top-px border-line" />}
          <GroupHead group={group} onToggle={() => onToggle(group.key)} />
        </div>,
        ...rowsToDraw(group, part, focused).map(({ task, top }) => (
          <div key={task.id} data-key={task.id} className={ROW_PLACE} style={{ top }}>
            <TaskRow
              task={task}
              context={context}
              isOpen={task.id === selectedTaskId}
              isChecked={checkedIds.has(task.id)}
              isFlashing={task.id === flashId}
              isChoosing={task.id === menu?.id}
            />
          </div>
        )),
      ])}
      {menu && chosen && (
        <RowStatusMenu
          task={chosen}
          button={menu.button}
          onChange={onStatusChange}
          onClose={() => setMenu(undefined)}
        />
      )}
    </div>
  );
}

/** Tasks in groups. Of thousands only those in sight are drawn; `empty` stands there when there is none. */
export function TaskList({ empty, ...props }: TaskListProps & { empty: ReactNode }) {
  const { groups } = props;
  const [collapsed, setCollapsed] = useState<readonly string[]>([]);
  const placed = useMemo(() => placeGroups(groups, collapsed), [groups, collapsed]);
  if (placed.length === 0) return empty;
  const toggle = (key: string) =>
    setCollapsed(collapsed.includes(key) ? collapsed.filter((one) => one !== key) : [...collapsed, key]);
  return <Rows {...props} placed={placed} onToggle={toggle} />;
}
