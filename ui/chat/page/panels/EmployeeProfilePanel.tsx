/*
 * Shows who a colleague is: picture, presence, local time, contact details and the groups shared
 * with them. The person handed in gives the id to ask for and fills gaps in the answer, while
 * `useEmployeeProfile` fetches the rest. The panel shows a skeleton while loading, then either a
 * failure with a retry or the profile. The groups are checked against the chats in the store
 * before they are listed. `PanelSection` is exported because the panel of an assistant is built
 * from the same sections.
 */
import { Clock, Hash, Mail, MapPin, MessageSquare, Phone, Users } from 'lucide-react';
import type { ReactNode } from 'react';
import { Button, cn, FailedState, ProfilePanelSkeleton } from '../../../core/controls';
import { useAnswer } from '../../../core/data/queries';
import { AvatarWithFallback } from '../../../core/images';
import { formatInZone, getActiveTimezone, isKnownZone, useNow } from '../../../core/time';
import { isTaskChatGroup } from '../../data/records/conversation';
import type { ChatUserProfile } from '../../data/requests/people';
import { chatService } from '../../data/requests/service';
import type { PresenceStatus } from '../../data/state/presence';
import { me, useChats } from '../../data/store';
import type { MentionTarget } from '../../messages/text/people';
import { SidePanel } from './SidePanel';

/**
 * Five minutes: 5 × 60,000 ms.
 */
const PROFILE_CACHE_TTL_MS = 300_000;

/** The profile of a colleague; an answer for anybody else is not taken for it. */
function useEmployeeProfile(id: number) {
  // The id is part of the key, which keeps the answers for different people apart. An id of 0,
  // which stands for one that could not be read, is never asked for.
  return useAnswer<ChatUserProfile>({
    queryKey: ['chat profile', id],
    queryFn: () => chatService.getUserProfile(id),
    staleTime: PROFILE_CACHE_TTL_MS,
    enabled: id > 0,
  });
}

/**
 * Its keys are the values of `PresenceStatus` that the dot is coloured by. Without a presence no
 * dot is drawn at all, which is not the same as 'offline'.
 */
const PRESENCE = {
  online: 'bg-online',
  away: 'bg-away',
  offline: 'bg-offline',
};

interface EmployeeProfilePanelProps {
  /** What is known of the person until their profile has come. */
  person: MentionTarget;
  presence?: PresenceStatus;
  /** Lies over an open thread. */
  overlay?: boolean;
  onClose(): void;
  /** A window that shows one chat leads to no other. */
  onSendMessage?(employeeId: number): void;
  /**
   * Without this the groups are still listed, but their buttons are disabled. Without
   * `onSendMessage`, in contrast, the button for a message is left out entirely.
   */
  onOpenGroup?(groupId: number): void;
}

/** Who somebody in a chat is, and how else to reach them. */
export function EmployeeProfilePanel({
  person,
  presence,
  overlay,
  onClose,
  onSendMessage,
  onOpenGroup,
}: EmployeeProfilePanelProps) {
  // The id comes as text: "42" gives 42, while something like "agent:5" gives NaN and so 0, which
  // switches the request off.
  const id = Number.parseInt(person.id, 10) || 0;
  // The empty object stands in while there is no answer, so the lines below can read its fields
  // without checking for a profile first.
  const { value: profile = {}, loading, error, reload } = useEmployeeProfile(id);
  // An empty name in the profile also falls back to the known one, which `??` would not do. The
  // picture and the email below follow the same rule.
  const name = profile.name || person.name;
  // Either sign is enough, the server's mark or the same id. It removes the button for a message
  // and turns "Common Groups" into "Your Groups".
  const isOwn = profile.is_own_profile || id === me();
  // May still be undefined. In that case `isListed` lets every group pass, so that the section is
  // not empty merely because the chats have not been loaded.
  const listed = useChats((state) => state.groups);
  // The chats of tasks are opened beside their tasks.
  const isListed = (id: number) =>
    listed?.some((group) => group.id === id && !isTaskChatGroup(group)) ?? true;
  // Once the chats are known, a group has to be among them and must not belong to a task. If 4, 7
  // and 9 are shared, the store has 4 and 9, and 9 is the chat of a task, only 4 remains, and the
  // title counts 1.
  const groups = (profile.common_groups ?? []).filter((group) => isListed(group.id));
  return (
    <SidePanel title="Profile" overlay={overlay} onClose={onClose}>
      {loading ? (
        <ProfilePanelSkeleton />
      ) : error ? (
        <FailedState
          title="Failed to load profile"
          text="Please try again."
          onRetry={() => void reload()}
          className="flex-1 justify-center"
        />
      ) : (
        <div className="scroll-y min-h-0 flex-1">
          <div className="flex items-center gap-4 py-5 pr-3 pl-5">
            <span className="relative flex shrink-0">
              <AvatarWithFallback
                src={profile.profile_image || person.avatar}
                name={name}
                size={60}
                radius={12}
              />
              {presence && (
                <span
                  role="img"
                  aria-label={presence}
                  className={cn(
                    'absolute -right-0.5 -bottom-0.5 size-3.5 rounded-full border-2 border-surface',
                    PRESENCE[presence],
                  )}
                />
              )}
            </span>
            <div className="min-w-0 flex-1">
              <p className="line-clamp-2 text-lg font-semibold wrap-anywhere">{name}</p>
              <p className="truncate text-sm text-quiet">{profile.job_title}</p>
              <LocalTime zone={profile.timezone} />
            </div>
            {!isOwn && onSendMessage && (
              <Button onClick={() => onSendMessage(id)}>
                <MessageSquare />
                Send Message
              </Button>
            )}
          </div>
          <PanelSection title="Contact Information">
            <dl className="grid grid-cols-[auto_auto_minmax(0,1fr)] gap-x-3">
              <Detail icon={<Mail />} label="Email">
                {profile.email || profile.work_email || person.email}
              </Detail>
              {profile.primary_phone && (
                <Detail icon={<Phone />} label="Phone">
                  {profile.primary_phone}
                </Detail>
              )}
              {profile.work_location && (
                <Detail icon={<MapPin />} label="Location">
                  {profile.work_location}
                </Detail>
              )}
              {profile.department && (
                <Detail icon={<Users />} label="Department">
                  {profile.department.name}
                </Detail>
              )}
            </dl>
          </PanelSection>
          {groups.length > 0 && (
            <PanelSection title={`${isOwn ? 'Your' : 'Common'} Groups (${groups.length})`}>
              <ul>
                {groups.map((group) => (
                  <li key={group.id}>
                    <button
                      type="button"
                      disabled={!onOpenGroup}
                      onClick={() => onOpenGroup?.(group.id)}
                      className="ring-inside -ml-2 flex h-9 w-full items-center gap-2.5 rounded-md px-2 text-left text-sm transition-colors enabled:hover:bg-hover"
                    >
                      {group.profile_img_url ? (
                        <AvatarWithFallback
                          src={group.profile_img_url}
                          name={group.name}
                          size={24}
                          radius={4}
                        />
                      ) : (
                        <span className="grid size-6 shrink-0 place-items-center rounded-sm bg-ground text-faint">
                          <Hash className="size-3.5" />
                        </span>
                      )}
                      <span className="truncate">{group.name}</span>
                    </button>
                  </li>
                ))}
              </ul>
            </PanelSection>
          )}
        </div>
      )}
    </SidePanel>
  );
}

/** The time of day where the person is. */
function LocalTime({ zone }: { zone?: string }) {
  const now = useNow();
  // A zone that is missing or not known is replaced by the active one, so the profile's own value
  // reaches `formatInZone` only after this check.
  const theirs = isKnownZone(zone) ? zone : getActiveTimezone();
  return (
    <p className="mt-0.5 flex items-center gap-1 text-xs text-faint">
      <Clock className="size-3" />
      {formatInZone(now, theirs, { hour: 'numeric', minute: '2-digit' })} Local time
    </p>
  );
}

/**
 * The title may hold elements and not only text, which lets a caller put an icon before the words.
 * The margins repeat the padding of the block with the picture, so the edges line up.
 */
export const PanelSection = ({ title, children }: { title: ReactNode; children: ReactNode }) => (
  <section className="mr-3 ml-5 border-t border-line py-4">
    <h3 className="mb-2 flex items-center gap-2 text-base font-semibold">{title}</h3>
    {children}
  </section>
);

/**
 * A row only for the `dl` above, whose three columns it takes over through the subgrid. `contents`
 * removes the box of the `dt`, so icon and label fall into a column each and the values of all
 * rows begin at the same edge. Outside such a grid the row would lose its columns.
 */
const Detail = ({ icon, label, children }: { icon: ReactNode; label: string; children: ReactNode }) => (
  <div className="col-span-3 grid grid-cols-subgrid py-2 text-sm">
    <dt className="contents font-semibold">
      <span className="mt-0.5 text-faint">{icon}</span>
      <span className="mr-4">{label}</span>
    </dt>
    <dd className="wrap-anywhere text-quiet">{children}</dd>
  </div>
);
