/*
 * Shows what the assistant has done as a table, newest first, with a button that clears it after a
 * question. ActionLog takes its entries from useLog, which renders it again as actions are
 * recorded, and hands each one to EntryRow. The rows turn the stored status, source and tool into
 * words through the lookup tables at the top.
 */
import { Button, cn, confirmDialog } from '../../core/controls';
import { type ActionLogEntry, clearAssistantActions, listAssistantActions } from '../core/actions';
import { currentScope } from '../core/scope';
import { TOOL_TITLES, type ToolName } from '../tools/catalogue/titles';
import { AssistantSettingsSection, NothingYet } from './AssistantSettingsSection';
import { formatLogTime } from './formats';
import { useLog } from './use-log';

/**
 * Shared looks: Done and Approved have the same one, and so do Denied and Undone.
 */
const GREEN = 'bg-brand-tint text-brand';
const GREY = 'bg-ground text-quiet';

/**
 * The Record type asks for each status of an entry, so a new status does not compile until it has
 * a label and a look here.
 */
const ACTION_STATUS_LABELS: Record<ActionLogEntry['status'], readonly [label: string, look: string]> = {
  done: ['Done', GREEN],
  approved: ['Approved', GREEN],
  denied: ['Denied', GREY],
  blocked: ['Not allowed', 'bg-warning-tint text-warning-ink'],
  error: ['Failed', 'bg-danger-tint text-danger-ink'],
  undone: ['Undone', GREY],
};

/**
 * Complete over the sources in the same way. In a row, 'gpt' is the source that never shows who
 * asked.
 */
const ACTION_SOURCE_LABELS: Record<ActionLogEntry['source'], string> = {
  gpt: 'Rivive tab',
  'team-chat': 'Team chat',
  'task-chat': 'Task chat',
};

/**
 * Limits the table and not the log: of 60 entries the last 50 are shown, while "Clear" empties the
 * whole list.
 */
const ENTRIES_SHOWN = 50;

/**
 * An entry stores its tool as plain text, so it may name one that has no title. The cast only
 * satisfies the compiler; at run time the lookup gives undefined and the stored name is shown, as
 * "gone" for a tool called 'gone'.
 */
const titleOf = (tool: string): string => TOOL_TITLES[tool as ToolName]?.title ?? tool;

/** Two lines of a text, and all of it under the pointer. */
const TwoLines = ({ text, className }: { text: string; className?: string }) => (
  <span className={cn('line-clamp-2 wrap-anywhere text-quiet', className)} title={text}>
    {text}
  </span>
);

/**
 * The result is written out only when the status is something other than done: a failed entry
 * shows "Failed" and its reason, while a done one shows "Done" alone, even if it has a result.
 */
function EntryRow({ entry }: { entry: ActionLogEntry }) {
  const { at, tool, preview, source, requestedBy, status, result } = entry;
  const [label, look] = ACTION_STATUS_LABELS[status];
  return (
    <tr>
      <td className="py-2.5 pr-3 pl-4 text-faint">{formatLogTime(at)}</td>
      <td className="px-3 py-2.5">
        <span className="block text-sm font-medium">{titleOf(tool)}</span>
        <TwoLines text={preview} />
      </td>
      <td className="px-3 py-2.5">
        {ACTION_SOURCE_LABELS[source]}
        {source !== 'gpt' && requestedBy && (
          <span className="line-clamp-2 wrap-anywhere text-faint" title={requestedBy}>
            asked by <bdi>{requestedBy}</bdi>
          </span>
        )}
      </td>
      <td className="py-2.5 pr-4 pl-3">
        <span className={cn('inline-block rounded-sm px-1.5 leading-5 font-medium', look)}>{label}</span>
        {result && status !== 'done' && <TwoLines text={result} className="mt-1" />}
      </td>
    </tr>
  );
}

async function clear(): Promise<void> {
  // Taken before the question, because the scope can end while the dialog is open. Read
  // afterwards, it would be the new scope, and its signal would not tell that the list asked about
  // is gone.
  const { signal } = currentScope();
  const isMeant = await confirmDialog({
    title: 'Clear the list of what Rivive has done?',
    text: "The list can't be brought back. The changes themselves stay as they are.",
    action: 'Clear',
    danger: true,
  });
  // A "yes" given for a scope that has ended clears nothing, or it could empty the list of the
  // next one.
  if (isMeant && !signal.aborted) clearAssistantActions();
}

export function ActionLog() {
  const entries = useLog(listAssistantActions);
  // Without entries there is no "Clear" button either, since this branch passes no action.
  if (entries.length === 0)
    return (
      <AssistantSettingsSection title="What Rivive has done">
        <NothingYet>
          Nothing yet. Every change Rivive proposes shows up here, with whether you approved it.
        </NothingYet>
      </AssistantSettingsSection>
    );
  return (
    <AssistantSettingsSection
      title="What Rivive has done"
      action={
        <Button variant="outline" size="sm" onClick={clear}>
          Clear
        </Button>
      }
    >
      <div className="overflow-x-auto rounded-lg border border-line">
        <table className="w-full min-w-130 table-fixed text-left text-xs">
          <thead className="border-b border-line bg-sunken text-quiet">
            <tr>
              <th className="w-21 py-2 pr-3 pl-4 font-medium">When</th>
              <th className="px-3 py-2 font-medium">Action</th>
              <th className="w-27 px-3 py-2 font-medium">Where</th>
              <th className="w-35 py-2 pr-4 pl-3 font-medium">Result</th>
            </tr>
          </thead>
          <tbody className="divide-y divide-line align-top">
            {entries
              .slice(-ENTRIES_SHOWN)
              .reverse()
              .map((entry) => (
                <EntryRow key={entry.id} entry={entry} />
              ))}
          </tbody>
        </table>
      </div>
    </AssistantSettingsSection>
  );
}
