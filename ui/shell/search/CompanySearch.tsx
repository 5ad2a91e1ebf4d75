import { useMemo, useState } from 'react';
import { useNavigate } from 'react-router';
import { useListCursor } from '../../core/controls';
import { fire } from '../../core/events';
import { useLayer } from '../../core/layers';
import { buildDmConversationId } from '../../core/realtime';
import { useAuthContext } from '../../core/session';
import { openTask } from '../notices/destinations';
import { ResultList } from './ResultList';
import { SearchBox } from './SearchBox';
import { type Result, useResults } from './use-results';

const SHORTEST = 2;

/** Whoever leaves the field by a press elsewhere is not led back to it. */
const PAGE = { current: document.body };

/** Finds people, tasks and messages. The focus stays in the field; the arrow keys lead through what was found. */
export function CompanySearch() {
  const { employee } = useAuthContext();
  const navigate = useNavigate();
  const [text, setText] = useState('');
  const [isOpen, setOpen] = useState(false);
  const typed = text.trim();
  const query = typed.length < SHORTEST ? '' : typed;
  const results = useResults(query);
  const { people, tasks, messages } = results;
  const isShown = isOpen && query !== '';
  useLayer(isShown, () => setOpen(false), PAGE);

  const openChat = (receiver: number, target: { groupId?: number; messageId?: number } = {}) =>
    fire('app:navigate-to-chat', {
      ...target,
      isGroup: Boolean(target.groupId),
      conversationId: target.groupId ? undefined : buildDmConversationId(employee?.id ?? 0, receiver),
    });

  function open(result: Result): void {
    setText('');
    setOpen(false);
    if (result.kind === 'person') openChat(result.person.id ?? result.person.employee_id ?? 0);
    else if (result.kind === 'task') openTask(result.found.task.id);
    else if (result.kind === 'tasks') navigate(`/tasks?${new URLSearchParams({ search: query })}`);
    else {
      const { id: messageId, group, receiver } = result.message;
      openChat(receiver?.id ?? 0, { groupId: group?.id, messageId });
    }
  }

  const items = useMemo(() => [...people, ...tasks, ...messages], [people, tasks, messages]);
  const { field, list, optionOf } = useListCursor({ items, keyOf: ({ key }) => key, onChoose: open });

  return (
    <search
      className="relative block"
      onBlur={({ currentTarget, relatedTarget }) => {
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
        onKeyDown={(event) => {
          if (isShown) field.onKeyDown(event);
          else if (event.key === 'ArrowDown') setOpen(true);
          else if (event.key === 'Escape') event.currentTarget.blur();
        }}
      />
      {isShown && <ResultList {...list} results={results} query={query} optionOf={optionOf} />}
    </search>
  );
}
