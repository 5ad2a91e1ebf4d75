/*
 * Shows where the day stands: the meetings that run, else the next one, else the last that ended,
 * and below them what is still to come. MeetingsCard has meetingsAt sort the events by the present
 * time, and the stage that comes back sets the title, the icon and the button beside each leading
 * meeting. Nothing here keeps a clock, so the card moves on only when it is drawn with a later
 * time. A click on a meeting opens it in the planner.
 */
import { Calendar, Sparkles, Video } from 'lucide-react';
import { useNavigate } from 'react-router';
import { type CalendarEvent, joinAddress, openPlannerEvent } from '../../calendar';
import { Button, buttonClasses, Loading, Skeleton } from '../../core/controls';
import { AvatarWithFallback } from '../../core/images';
import { isolated } from '../../core/text';
import { openAssistantWithPrompt } from '../../core/window/assistant-hand-over';
import { openClickedLink } from '../../core/window/links';
import {
  endTime,
  isNear,
  type MeetingsAt,
  meetingsAt,
  meetingsTitle,
  startTime,
  summaryPrompt,
} from './meetings';
import { FailedNote, Panel, PanelNote } from './Panel';

/**
 * The boolean isNear hides the imported function of the same name inside FeaturedMeeting.
 * MeetingsCard calls that function and passes its result down.
 */
interface FeaturedMeetingProps {
  event: CalendarEvent;
  stage: MeetingsAt['stage'];
  /** The way in then leads the eye. */
  isNear: boolean;
}

/**
 * The stage picks the button: Summarize once the meeting is over, else Join, which is left out
 * where the event has no address to join. Without a host's name a camera takes the place of the
 * picture, and the line below the title ends with the times.
 */
function FeaturedMeeting({ event, stage, isNear }: FeaturedMeetingProps) {
  const navigate = useNavigate();
  const { host } = event;
  const address = joinAddress(event);
  return (
    <div className="mt-4 flex items-center gap-3.5">
      {host?.name ? (
        <AvatarWithFallback src={host.image} name={host.name} size={48} radius={12} />
      ) : (
        <span className="grid size-12 shrink-0 place-items-center rounded-xl bg-ground text-quiet">
          <Video className="size-5" />
        </span>
      )}
      <button
        type="button"
        className="min-w-0 flex-1 text-left"
        onClick={() => openPlannerEvent(navigate, event.id)}
      >
        <span className="block truncate text-lg font-medium">{event.title}</span>
        <span className="block truncate text-sm text-quiet">
          {startTime(event)} – {endTime(event)}
          {host?.name && ` · ${isolated(host.name)}`}
        </span>
      </button>
      {stage === 'over' ? (
        <Button variant="outline" onClick={() => openAssistantWithPrompt(navigate, summaryPrompt(event))}>
          <Sparkles />
          Summarize
        </Button>
      ) : (
        address && (
          <a
            href={address}
            target="_blank"
            rel="noreferrer"
            className={buttonClasses({ variant: isNear ? 'primary' : 'outline' })}
            onClick={openClickedLink}
          >
            <Video />
            Join
          </a>
        )
      )}
    </div>
  );
}

/**
 * Has no words for an empty list, so the caller leaves it out when nothing follows. meetingsAt
 * hands over two events at most.
 */
function LaterToday({ events }: { events: CalendarEvent[] }) {
  const navigate = useNavigate();
  return (
    <div className="mt-5 border-t border-line pt-3.5">
      <h3 className="text-xs text-faint">Later today</h3>
      <ul className="mt-1 text-sm tabular-nums">
        {events.map((event) => (
          <li key={event.id}>
            <button
              type="button"
              className="ring-inside -mx-2 flex h-9 w-[calc(100%+16px)] items-center gap-4 rounded-md px-2 text-left transition-colors hover:bg-hover"
              onClick={() => openPlannerEvent(navigate, event.id)}
            >
              <time className="w-16 shrink-0 whitespace-nowrap text-quiet">{startTime(event)}</time>
              <span className="truncate text-base">{event.title}</span>
            </button>
          </li>
        ))}
      </ul>
    </div>
  );
}

interface MeetingsCardProps {
  /** Today's, from the earliest on; nothing until they were loaded. */
  events?: CalendarEvent[];
  /**
   * In milliseconds, like the start and end of an event. With a start at 16:00, Join turns primary
   * at 15:50, when 600,000 ms are left.
   */
  now: number;
  failed: boolean;
  onRetry(): void;
}

export function MeetingsCard({ events, now, failed, onRetry }: MeetingsCardProps) {
  const navigate = useNavigate();
  // Relies on the order of the events: the first that is still ahead counts as the next, and the
  // last of the list as the one that ended last.
  const today = meetingsAt(events ?? [], now);
  // The stage is also 'over' for a day without meetings, which is why the icon asks for a featured
  // one before it turns into sparkles.
  const { featured, stage, later } = today;
  const openPlanner = () => navigate('/planner');
  // A failure ends the loading state too; the heading then falls back to what meetingsTitle says
  // of an empty day, "Meetings".
  const isLoading = !events && !failed;
  return (
    <Panel
      name="Meetings"
      title={isLoading ? 'Loading your day…' : meetingsTitle(today, now)}
      Icon={featured.length > 0 && stage === 'over' ? Sparkles : Calendar}
    >
      {failed && <FailedNote what="your meetings" onRetry={onRetry} />}
      {isLoading && (
        <Loading className="mt-4">
          <Skeleton className="h-12 rounded-xl" />
        </Loading>
      )}
      {events && featured.length === 0 && (
        <PanelNote
          Icon={Calendar}
          title="No meetings today"
          text="Your calendar is clear — a good day for focused work."
        >
          <Button variant="outline" onClick={openPlanner}>
            Schedule a meeting
          </Button>
          <Button variant="outline" onClick={openPlanner}>
            Open Planner
          </Button>
        </PanelNote>
      )}
      {featured.map((event) => (
        <FeaturedMeeting key={event.id} event={event} stage={stage} isNear={isNear(today, now)} />
      ))}
      {later.length > 0 && <LaterToday events={later} />}
    </Panel>
  );
}
