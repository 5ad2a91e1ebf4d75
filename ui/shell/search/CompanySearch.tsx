/*
 * Holds the text of the search and whether its list is open, and leads to whatever is chosen. The
 * trimmed text becomes the query for `useResults`; its people, tasks and messages go both to the
 * list cursor, which handles the keys, and to `ResultList`, which draws them. Choosing a result
 * clears the field and opens a chat, a task or the page of tasks.
 */
import { Suspense, useMemo, useState } from 'react';
import { useNavigate } from 'react-router';
import { type ChatSearchResult, originOf } from '../../chat';
import { useListCursor } from '../../core/controls';
import { openChat, openTask } from '../../core/notifications/destinations';
import { onDemand } from '../../core/on-demand';
import { buildDmConversationId } from '../../core/realtime';
import { useAuthContext } from '../../core/session';
import { useLayer } from '../../core/window/layers';
import { SearchBox } from './SearchBox';
import { type Result, useResults } from './use-results';

const ResultList = onDemand(async () => (await import('./ResultList')).ResultList, { ahead: true });

const SHORTEST = 2;

/** Anyone who leaves the field by a press elsewhere is not led back to it. */
const PAGE = { current: document.body };

/** Finds people, tasks and messages. The focus stays in the field; the arrow keys lead through what was found. */
export function CompanySearch() {
  const { employee } = useAuthContext();
  const navigate = useNavigate();
  const [text, setText] = useState('');
  const [isOpen, setOpen] = useState(false);
  const typed = text.trim();
  // Counted after trimming, so 'a' with a space behind it is still too short and searches for
  // nothing.
  const query = typed.length < SHORTEST ? '' : typed;
  const results = useResults(query);
  const { people, tasks, messages } = results;
  const isShown = isOpen && query !== '';
  const clear = () => {
    setText('');
    setOpen(false);
  };
  useLayer(isShown, clear, PAGE);

  const conversationWith = (partner = 0) => buildDmConversationId(employee?.id ?? 0, partner);

  function openMessage(message: ChatSearchResult): void {
    const { type, id } = originOf(message) ?? {};
    // Outside a group the id is the partner's, and the conversation's id is built from both
    // people.
    const chat = type === 'group' ? { groupId: id } : { conversationId: conversationWith(id) };
    openChat({ ...chat, messageId: message.id });
  }

  function open(result: Result): void {
    // Only later renders see the emptied text; `query` keeps its value in this call, and the
    // search for all tasks below still needs it.
    clear();
    switch (result.kind) {
      case 'person':
        openChat({ conversationId: conversationWith(result.person.id) });
        break;
      case 'task':
        openTask(result.found.task.id);
        break;
      case 'tasks':
        navigate(`/tasks?${new URLSearchParams({ search: query })}`);
        break;
      case 'message':
        openMessage(result.message);
    }
  }

  // The same order as the sections of `ResultList`, so that the arrow keys go from top to bottom.
  const items = useMemo(() => [...people, ...tasks, ...messages], [people, tasks, messages]);
  const { field, list, optionOf } = useListCursor({ items, keyOf: ({ key }) => key, onChoose: open });

  return (
    <search
      className="relative"
      onBlur={({ currentTarget, relatedTarget }) => {
        // Moving the focus within the search keeps the list open. Leaving closes it but keeps the
        // text, and a click on the field shows the results again.
        if (!currentTarget.contains(relatedTarget)) setOpen(false);
      }}
    >
      <SearchBox
        {...field}
        role="combobox"
        aria-label="Search people, messages and tasks"
        aria-expanded={isShown}
        value={text}
        onChange={(event) => {
          setText(event.currentTarget.value);
          setOpen(true);
        }}
        onClick={() => setOpen(true)}
        onClear={clear}
        onKeyDown={(event) => {
          // Replaces the handler spread in from `field`, so that keys don't reach the cursor while
          // the list is hidden.
          if (isShown) field.onKeyDown(event);
          else if (event.key === 'ArrowDown') setOpen(true);
        }}
      />
      <Suspense>
        {isShown && <ResultList {...list} results={results} query={query} optionOf={optionOf} />}
      </Suspense>
    </search>
  );
}
