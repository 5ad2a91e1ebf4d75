/*
 * Shows one task as a page over the board: bar, properties, title, description and timeline on the
 * left, the chat on the right. TaskDetailPage listens for Escape and mounts a TaskPage per task
 * id, which works out the permissions once and hands them to its parts. Title and description each
 * keep their unsaved words in a store of their own, by task id. Focus ties the parts together: it
 * goes to the article when the page opens and when a chat message is left, and from there Escape
 * closes.
 */
import { Eye, Lock, MessageSquare } from 'lucide-react';
import {
  type KeyboardEvent as KeyPress,
  type ReactNode,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { Popover, PopoverContent, PopoverTrigger } from '../../core/controls';
import { useAnswer } from '../../core/data/queries';
import { useAuthContext } from '../../core/session';
import { watchSight } from '../../core/window/in-sight';
import { isAnythingOpen, isTypingIn } from '../../core/window/layers';
import { TaskTimeline } from '../activity/TaskTimeline';
import { sendTaskLabels } from '../data/board/label-changes';
import { taskMembers } from '../data/board/members';
import type { Task } from '../data/records';
import { Description } from '../description/Description';
import { EditableLine } from '../description/EditableLine';
import { UnsavedNote } from '../description/UnsavedNote';
import { useWriting } from '../description/use-writing';
import type { DescriptionEditorHandle } from '../editor';
import type { ProjectOption } from '../pickers';
import { PropertyPanel } from './PropertyPanel';
import { PropertySummary } from './PropertySummary';
import { isPersonal, permissionsOf } from './permissions';
import { TopBar } from './TopBar';
import { taskDescriptions, taskTitles } from './unsaved-texts';

interface TaskDetailPageProps {
  /** From the store, so that it is always the present one. */
  task: Task;
  /** Stands in the right column, where the task has a chat. */
  chatSection?: ReactNode;
  /**
   * Shown in the head of the chat column, but not for a personal task, which has no chat.
   */
  chatMenu?: ReactNode;
  /**
   * Called by Escape and also handed to the bar at the top.
   */
  onClose(): void;
  /** Left out when the employee may not edit the task. */
  onEditTask?(): void;
  /** Where the task may go. */
  projects?: readonly ProjectOption[];
}

interface TitleProps {
  task: Task;
  canEdit: boolean;
  /** After Enter the next words belong to the description, as in a new task. */
  onEnter(): void;
}

/**
 * What useWriting gives is wired to the moments of the field: keep at each change, write when it
 * is done, drop when it is given up. The text shown comes from there and not from the task, so
 * unsaved words go before the stored title. A reader without the right to edit gets it as plain
 * text.
 */
function Title({ task, canEdit, onEnter }: TitleProps) {
  const { shown, keep, write, drop } = useWriting(taskTitles, task.id, task.title ?? '', true);
  return (
    <h1 className="text-2xl font-semibold text-balance wrap-anywhere">
      {canEdit ? (
        <EditableLine
          wraps
          aria-label="Title"
          maxLength={255}
          value={shown}
          onWrite={keep}
          onCommit={write}
          onDrop={drop}
          onEnter={onEnter}
          className="-mx-1.25 block w-[calc(100%+10px)] rounded-sm px-1.25 outline-none focus:bg-hover"
        />
      ) : (
        shown
      )}
    </h1>
  );
}

/** Escape leaves the message that is being written, as it does the description; the next one closes the task. */
function leaveField({ key, target, currentTarget, defaultPrevented }: KeyPress<HTMLElement>): void {
  // Does nothing where something inside has already dealt with the key, where a layer is open that
  // it should close first, or where the key was not pressed in a text.
  if (key !== 'Escape' || defaultPrevented || isAnythingOpen() || !isTypingIn(target)) return;
  // Only the focus moves; the event goes on to the window, where its target is still the text
  // field, so the same press does not close the task too. The next one starts at the article and
  // does.
  currentTarget.closest('article')?.focus({ preventScroll: true });
}

/**
 * Takes the props of the whole page but reads only the task and the two chat parts. For a personal
 * task both are left out, even if they were passed in, and a hint stands in their place.
 */
function ChatColumn({ task, chatSection, chatMenu }: TaskDetailPageProps) {
  return (
    <aside
      aria-label="Task chat"
      onKeyDown={leaveField}
      className="relative flex w-115 shrink-0 flex-col border-line max-md:h-1/2 max-md:w-full max-md:border-t md:border-l 2xl:w-125"
    >
      <header className="flex h-head shrink-0 items-center gap-2 border-b border-line pr-3 pl-5">
        <MessageSquare className="text-faint" />
        <h2 className="flex-1 text-base font-semibold">Task chat</h2>
        {!isPersonal(task) && chatMenu}
      </header>
      {isPersonal(task) ? (
        <div className="grid flex-1 content-center justify-items-center px-8 pb-16 text-center">
          <span className="grid size-11 place-items-center rounded-full bg-ground text-quiet">
            <Lock className="size-5" />
          </span>
          <h3 className="mt-4 text-base font-semibold">Personal task</h3>
          <p className="mt-1 max-w-72 text-sm text-balance text-quiet">
            Personal tasks have no shared chat. Move it to a project to discuss it with others.
          </p>
        </div>
      ) : (
        chatSection
      )}
    </aside>
  );
}

function TaskPage(props: TaskDetailPageProps) {
  const { task, onClose, onEditTask, projects = [] } = props;
  const { id } = task;
  const { employee, profileData } = useAuthContext();
  const { value: members } = useAnswer(taskMembers(id));
  // Held here rather than in the popover, so that the panel's own onClose can shut it as well.
  const [isPanelOpen, setPanelOpen] = useState(false);
  // The zone of the first shift in the profile, undefined without one. Summary and panel get the
  // same value, so they show a due time alike.
  const shiftZone = profileData?.shifts?.[0]?.time_zone;
  // The missing onEditTask is itself the sign that the employee may not edit. The members are
  // undefined until their answer comes, so a permission may still change after the first render.
  const can = permissionsOf(task, {
    members,
    employee: employee?.id,
    canEdit: onEditTask !== undefined,
  });
  // The effect does nothing but return its cleanup: label changes not yet sent go out when the
  // page is left. The id is the one from the time of the effect, so they go to their own task.
  useEffect(() => () => sendTaskLabels(id), [id]);
  const page = useRef<HTMLElement>(null);
  const description = useRef<DescriptionEditorHandle>(null);
  // It covers the row that was pressed, which loses the focus: the keyboard goes on here.
  useLayoutEffect(() => {
    // Leaves the focus alone where a layer is open, somebody is typing, or it is already within
    // the page. As TaskPage is mounted anew for each task, this runs once per task and not at each
    // update.
    const { activeElement } = document;
    if (isAnythingOpen() || isTypingIn(activeElement) || page.current?.contains(activeElement)) return;
    page.current?.focus({ preventScroll: true });
  }, []);

  // The article can take the focus by script only, through tabIndex -1; without it neither the
  // effect above nor leaveField could move there. The notice for project members needs is_assignee
  // to be exactly false: a task that does not say shows none.
  return (
    <article
      ref={page}
      tabIndex={-1}
      data-page
      aria-label={task.title}
      className="absolute inset-0 z-panel flex flex-col rounded-tl-lg bg-surface outline-none [animation:card-in_var(--spring-page)]"
    >
      <TopBar task={task} canDelete={can.remove} onClose={onClose} onEditTask={onEditTask} />
      <div ref={watchSight} data-subject={`task_${id}`} className="flex min-h-0 flex-1 max-md:flex-col">
        {/* The line that is written in stays below the properties that lie over the page. */}
        <div className="min-h-0 min-w-0 flex-1 scroll-y scroll-pt-18">
          <div className="sticky top-0 z-sticky flex justify-end bg-surface pt-4 pr-4 pb-3 pl-6">
            <Popover open={isPanelOpen} onOpenChange={setPanelOpen}>
              {/* Anyone who looks at them in the middle of a text has the focus back there. */}
              <PopoverTrigger onMouseDown={(event) => event.preventDefault()}>
                <PropertySummary task={task} shiftZone={shiftZone} />
              </PopoverTrigger>
              <PopoverContent
                align="end"
                aria-label="Properties"
                data-only-read
                onCloseAutoFocus={(event) => event.preventDefault()}
                className="max-h-[70vh] w-95 p-0"
              >
                <PropertyPanel
                  task={task}
                  can={can}
                  projects={projects}
                  shiftZone={shiftZone}
                  onClose={() => setPanelOpen(false)}
                />
              </PopoverContent>
            </Popover>
          </div>
          <div className="mx-auto max-w-215 px-12 pt-1 pb-16 max-xl:px-6">
            {task.is_assignee === false && (
              <p className="mb-5 flex gap-2.5 rounded-md bg-ground px-3 py-2.5 text-sm text-quiet">
                <Eye className="mt-0.5" />
                {`You're viewing this as a project member. You can ${can.edit ? 'edit it and ' : ''}join the chat — only assignees can track time.`}
              </p>
            )}
            <Title task={task} canEdit={can.edit} onEnter={() => description.current?.focus()} />
            <UnsavedNote texts={taskTitles} id={id}>
              {(theirs) => theirs}
            </UnsavedNote>
            <div className="mt-5">
              <Description
                ref={description}
                texts={taskDescriptions}
                id={task.id}
                description={task.description}
                canEdit={can.edit}
                placeholder="Add description… Paste Markdown and it keeps its formatting."
                none="No description"
              />
            </div>
            <TaskTimeline task={task} members={members?.members} />
          </div>
        </div>
        <ChatColumn {...props} />
      </div>
    </article>
  );
}

/** One task with all that belongs to it. Another task begins anew: what is being written belongs to its own. */
export function TaskDetailPage(props: TaskDetailPageProps) {
  const { task, onClose } = props;
  // An effect event calls the latest onClose, though the listener below is added only once.
  const press = useEffectEvent((event: KeyboardEvent) => {
    // Where somebody writes, the key only leaves the text.
    if (event.key === 'Escape' && !isTypingIn(event.target) && !isAnythingOpen()) onClose();
  });
  // Sits on the window, so handlers within the page see the key first and can still move the focus
  // or open and close their layers.
  useEffect(() => {
    window.addEventListener('keydown', press);
    return () => window.removeEventListener('keydown', press);
  }, []);
  // The key is what separates the tasks: a new id unmounts the old page, whose cleanups run, while
  // new data for the same id only updates it.
  return <TaskPage key={task.id} {...props} />;
}
