/*
 * Draws the results of the company search as one listbox with a group each for people, tasks and
 * messages. `ResultList` asks `optionOf` for the props that tie a result to the cursor of the
 * search field, and `Row` picks the look by the result's kind and spreads those props on its
 * `MenuRow`. It keeps no state: what is found, and whether more messages can be loaded, comes in
 * with `results`.
 */
import { ArrowRight } from 'lucide-react';
import type { ReactNode } from 'react';
import { type ChatSearchResult, matchIn, originOf } from '../../chat';
import {
  cn,
  FileTypeIcon,
  FLOATING,
  ListEnd,
  MenuCaption,
  MenuRow,
  MessageListSkeleton,
  type useListCursor,
} from '../../core/controls';
import { AvatarWithFallback } from '../../core/images';
import { PersonName } from '../../core/people';
import { isolated } from '../../core/text';
import { formatMessageTime } from '../../core/time';
import { StatusIcon, taskDisplayId } from '../../tasks';
import type { Result, Results } from './use-results';

/**
 * Taken from the hook's own return type, so the rows follow when `useListCursor` changes its
 * props.
 */
type Option = ReturnType<ReturnType<typeof useListCursor<Result>>['optionOf']>;

/**
 * The radius is half the size, which makes the face a circle.
 */
const Face = ({ name, picture }: { name?: string; picture?: string | null }) => (
  <AvatarWithFallback src={picture} name={name} size={24} radius={12} />
);

/** What stands beside keeps its place when the text is cut. */
const Pair = ({ text, beside }: { text?: ReactNode; beside?: string | null }) => (
  <span className="flex justify-between gap-3">
    <span className="flex-1 truncate">{text}</span>
    <span className="shrink-0 text-xs leading-5 text-faint">{beside}</span>
  </span>
);

function MessageRow({
  message,
  query,
  option,
}: {
  message: ChatSearchResult;
  query: string;
  option: Option;
}) {
  const { file_name, created_at } = message;
  const origin = originOf(message);
  // The sender may come in any of three fields, and the first that is set wins. With none of them
  // the row says 'Unknown'.
  const sender = message.sender_info ?? message.employee_sender ?? message.company_sender;
  // The three pieces are put side by side again below, and only the middle one is marked.
  const [before, match, after] = matchIn(message, query);
  // 'plan.v2.pdf' gives 'pdf', and a name without a dot gives the whole name. Without a file name
  // this is undefined, and the row shows the sender's face instead of a file icon.
  const extension = file_name?.split('.').pop();
  return (
    <MenuRow
      {...option}
      className={cn(option.className, 'items-start py-1.5')}
      icon={
        extension ? (
          <span className="grid w-6 shrink-0 place-items-center">
            <FileTypeIcon type={extension} />
          </span>
        ) : (
          <Face name={sender?.name} picture={sender?.profile_image} />
        )
      }
    >
      <span className="flex items-baseline gap-2 text-xs text-faint">
        <span className="truncate">
          <span className="font-medium text-quiet">{sender?.name ?? 'Unknown'}</span>
          {origin?.type === 'group' && ` in ${isolated(origin.name ?? '')}`}
        </span>
        <span className="ml-auto shrink-0">{formatMessageTime(created_at)}</span>
      </span>
      <span className="block truncate">
        {before}
        <mark className="bg-transparent font-semibold text-inherit">{match}</mark>
        {after}
      </span>
    </MenuRow>
  );
}

/**
 * Where a row adds classes, its `className` stands after the spread option and has to include
 * `option.className`, else the option's own classes would be lost.
 */
function Row({ result, query, option }: { result: Result; query: string; option: Option }) {
  switch (result.kind) {
    case 'person': {
      const { id, name, job_title, profile_image } = result.person;
      return (
        <MenuRow {...option} icon={<Face name={name} picture={profile_image} />}>
          <Pair text={<PersonName id={id} name={name} />} beside={job_title} />
        </MenuRow>
      );
    }
    case 'task': {
      const { task, status } = result.found;
      return (
        <MenuRow
          {...option}
          icon={
            <span className="grid w-6 shrink-0 place-items-center">
              <StatusIcon status={status} />
            </span>
          }
        >
          <Pair text={task.title} beside={taskDisplayId(task)} />
        </MenuRow>
      );
    }
    // Not a single task but the way to all of them: choosing it opens the page of tasks with the
    // same query.
    case 'tasks':
      return (
        <MenuRow
          {...option}
          icon={<ArrowRight className="mx-1" />}
          className={cn(option.className, 'text-quiet')}
        >
          All {result.count} tasks
        </MenuRow>
      );
    case 'message':
      return <MessageRow message={result.message} query={query} option={option} />;
  }
}

interface ResultListProps {
  id: string;
  results: Results;
  query: string;
  /**
   * Has to come from the cursor that was given these same results, else the marked row and the
   * chosen one could differ.
   */
  optionOf(result: Result): Option;
}

export function ResultList({ id, results, query, optionOf }: ResultListProps) {
  const { people, tasks, messages, rest, loadMore } = results;
  // A section without results is left out, caption included, unless it has an `end`. Messages have
  // one until `rest` is 'none', so their caption already stands while the first of them load.
  const section = (name: string, found: Result[], end?: ReactNode) =>
    (found.length > 0 || end) && (
      // biome-ignore lint/a11y/useSemanticElements: a listbox has groups, no sets of fields
      <div role="group" aria-label={name} className="py-1">
        <MenuCaption>{name}</MenuCaption>
        {found.map((result) => (
          <Row key={result.key} result={result} query={query} option={optionOf(result)} />
        ))}
        {end}
      </div>
    );
  // That nothing matches is said only once `rest` is 'none', so a search that still has messages
  // to load doesn't claim it too early. Until then the end of the messages holds three skeletons
  // if none are there yet, and one below those already found.
  return (
    // The focus stays in the field, whatever is pressed here.
    <div
      role="listbox"
      id={id}
      aria-label="Results"
      tabIndex={-1}
      onMouseDown={(event) => event.preventDefault()}
      className={cn(
        FLOATING,
        'absolute inset-x-0 top-full mt-1 max-h-[min(560px,calc(100dvh-72px))] divide-y divide-line p-1',
      )}
    >
      {section('People', people)}
      {section('Tasks', tasks)}
      {section(
        'Messages',
        messages,
        rest !== 'none' && (
          <ListEnd rest={rest} onMore={loadMore} what="the messages" className="px-2">
            <MessageListSkeleton count={messages.length > 0 ? 1 : 3} className="px-2 py-1.5" />
          </ListEnd>
        ),
      )}
      {people.length + tasks.length + messages.length === 0 && rest === 'none' && (
        <p className="px-2 py-1.5 text-sm text-faint">Nothing matches “{query}”.</p>
      )}
    </div>
  );
}
