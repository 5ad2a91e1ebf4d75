/*
 * Shows what a page looks like while it loads, when it has nothing to show and when something has
 * failed. All of it is still: there is no state and no timer, so the placeholders never give way
 * to content. The rows of tasks are put together from single grey bars, while the messages come
 * from a ready-made skeleton.
 */
import { Calendar, LoaderCircle, Plus, WifiOff } from 'lucide-react';
import { Button } from '../Button';
import { MessageListSkeleton, Skeleton } from '../Skeletons';
import { DotSpinner, Dots, SquareSpinner } from '../Spinners';
import { EmptyState, FailedState, NoteState } from '../States';
import { Exhibit } from './Section';

/**
 * The three widths are also the React keys of the rows, so they must differ. They are passed as a
 * style because Tailwind builds classes from the source text and would not find one put together
 * at run time. In the row of spinners the colour is inherited from text-brand, except where a
 * child sets its own, as the circle and the line of text do.
 */
export function LoadingStates() {
  return (
    <>
      <div className="grid grid-cols-2 gap-10 max-xl:grid-cols-1">
        <Exhibit caption="Messages">
          <MessageListSkeleton count={2} />
        </Exhibit>
        <Exhibit caption="Tasks">
          <div className="overflow-hidden rounded-lg border border-line">
            <div className="flex h-9 items-center gap-2.5 border-b border-line bg-sunken px-3">
              <Skeleton className="size-3.5 rounded-full" />
              <Skeleton className="h-3 w-16" />
              <Skeleton className="h-3 w-4" />
            </div>
            {['58%', '42%', '66%'].map((width) => (
              <div key={width} className="flex h-10 items-center gap-3 px-3">
                <Skeleton className="size-4 rounded-sm" />
                <Skeleton className="h-3 w-10" />
                <span className="size-3.5 rounded-full border border-dashed border-edge" />
                <span className="flex-1">
                  <Skeleton className="h-3" style={{ width }} />
                </span>
                <Skeleton className="h-5 w-16 rounded-full" />
                <Skeleton className="size-5.5 rounded-full" />
                <Skeleton className="h-3 w-9" />
              </div>
            ))}
          </div>
        </Exhibit>
      </div>
      <div className="mt-8 flex items-center gap-10 text-brand">
        <DotSpinner size="sm" />
        <DotSpinner />
        <LoaderCircle className="size-5 animate-spin text-faint" />
        <SquareSpinner />
        <span className="flex items-center gap-2 text-sm text-quiet">
          <Dots className="size-4" />
          Loading history…
        </span>
      </div>
    </>
  );
}

/**
 * The empty state and the notes take their buttons as children, whereas the failed state is given
 * a label and a handler for its retry. That handler is empty and the other buttons have none, so
 * pressing them leaves everything as it is. Both notes are the same component, and failed sets the
 * second apart.
 */
export function States() {
  return (
    <>
      <div className="grid grid-cols-2 gap-5 max-xl:grid-cols-1">
        <EmptyState
          title="You’re all caught up"
          text="No tasks are assigned to you. Create one, or open a project to see its tasks."
          className="rounded-lg border border-line"
        >
          <Button variant="outline">Browse projects</Button>
          <Button>
            <Plus />
            New task
          </Button>
        </EmptyState>
        <FailedState
          title="Couldn’t load your tasks"
          text="Something went wrong. Please try again."
          retryLabel="Try again"
          onRetry={() => {}}
          className="rounded-lg border border-line"
        />
      </div>
      <div className="mt-5 grid grid-cols-2 gap-5 max-xl:grid-cols-1">
        <NoteState
          icon={<Calendar className="size-4.5" />}
          title="No meetings today"
          text="Your calendar is clear — a good day for focused work."
        >
          <Button variant="outline" size="sm">
            Open Planner
          </Button>
        </NoteState>
        <NoteState
          failed
          icon={<WifiOff className="size-4.5" />}
          title="No Internet Connection"
          text="Unable to load attendance data"
        >
          <Button variant="outline" size="sm">
            Retry
          </Button>
        </NoteState>
      </div>
    </>
  );
}
