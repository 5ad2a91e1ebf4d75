/*
 * Shows who belongs to a project, through which teams, and who created it, and lets those who can
 * manage it add or remove people. Adding through the picker and removing through a row both end in
 * `toggleMember`, with true or false for the wanted state. The lists are drawn straight from
 * `project`, with no copy held here, so a change is seen once a new `project` is passed in.
 */
import { Lock, Plus, UsersRound, X } from 'lucide-react';
import type { ReactElement } from 'react';
import { Button, IconButton } from '../../core/controls';
import { AvatarWithFallback } from '../../core/images';
import { PersonName } from '../../core/people';
import { parseServerTimestamp } from '../../core/time';
import { personOf } from '../data/people';
import type { Project } from '../data/records';
import { AssigneePicker } from '../pickers';
import { toggleMember } from './changes';

interface MembersPickerProps {
  project: Project;
  children: ReactElement;
}

/**
 * The picker is given the present members as its selection, so one list serves for adding and
 * removing. It wraps whatever trigger it is given: the Add button here, the members pill among the
 * project's properties. It does not look at `can_manage` itself, so its callers hide or disable
 * the trigger.
 */
export const MembersPicker = ({ project, children }: MembersPickerProps) => (
  <AssigneePicker
    selected={project.members.map(personOf)}
    tag="Member"
    note="Members see and can edit every task in this project."
    onToggle={(person, isOn) => void toggleMember(project.project_id, person, isOn)}
  >
    {children}
  </AssigneePicker>
);

function Member({ project, member }: { project: Project; member: Project['members'][number] }) {
  const person = personOf(member);
  // Ids are compared as numbers in case they arrive as text. A project without a lead gives
  // `Number(undefined)`, which is NaN and equals no id, so nobody is marked by mistake.
  const isLead = Number(project.lead?.employee_id) === person.id;
  const isCreator = Number(project.created_by?.id) === person.id;
  const isOfTeam = member.membership === 'team';
  // The first match wins: a creator who also leads the project is tagged "Lead". The tag does more
  // than inform, because a row with any tag gets no remove button below. Adding another tag
  // therefore also takes that button away from the people who get it.
  const tag = (isLead && 'Lead') || (isOfTeam && 'Via team') || (isCreator && 'Creator');
  return (
    <li className="group -mx-2 flex h-9 items-center gap-2.5 rounded-md px-2 transition-colors hover:bg-hover">
      <AvatarWithFallback src={person.image} name={person.name} size={24} radius={12} />
      <span className="flex min-w-0 text-sm">
        <PersonName id={person.id} name={person.name} />
      </span>
      {tag && <span className="shrink-0 text-xs text-faint">{tag}</span>}
      <span className="flex-1" />
      {project.can_manage && !tag && (
        <IconButton
          label={`Remove ${person.name}`}
          size="sm"
          onClick={() => void toggleMember(project.project_id, person, false)}
          className="opacity-0 group-hover:opacity-100 focus-visible:opacity-100"
        >
          <X className="size-3.5" />
        </IconButton>
      )}
    </li>
  );
}

/** "Oct 14, 2025" */
function creationDay(value: string | undefined): string | undefined {
  // A missing or unreadable time gives undefined, and the line at the foot then leaves the date
  // out. The undefined locale means that of the browser, so the order of day and month may differ
  // from the example.
  const at = parseServerTimestamp(value);
  return at
    ? new Date(at).toLocaleDateString(undefined, { month: 'short', day: 'numeric', year: 'numeric' })
    : undefined;
}

/** The people of the project, and who made it. */
export function ProjectMembers({ project }: { project: Project }) {
  // `can_manage` decides between the Add button and the lock with its explanation, so a reader
  // learns why nothing can be changed.
  const { members, teams, created_by, can_manage } = project;
  const madeOn = creationDay(project.created_at);
  return (
    <section className="mt-8 border-t border-line pt-5">
      <header className="flex h-8 items-center justify-between">
        <h2 className="text-base font-semibold">
          Members <span className="font-normal text-faint">· {members.length}</span>
        </h2>
        {can_manage && (
          <MembersPicker project={project}>
            <Button variant="quiet" size="sm" className="-mr-2">
              <Plus />
              Add
            </Button>
          </MembersPicker>
        )}
      </header>
      {teams.length > 0 && (
        <div className="mt-2 mb-1 flex flex-wrap gap-1.5">
          {teams.map(({ id, name }) => (
            <span
              key={id}
              title="Team"
              className="inline-flex h-6 min-w-0 items-center gap-1.5 rounded-full border border-line px-2 text-xs text-quiet"
            >
              <UsersRound className="size-3.5 text-faint" />
              <span className="truncate">{name}</span>
            </span>
          ))}
        </div>
      )}
      {members.length > 0 ? (
        <ul className="mt-1 grid grid-cols-2 gap-x-12 max-md:grid-cols-1">
          {members.map((member) => (
            <Member key={member.employee_id} project={project} member={member} />
          ))}
        </ul>
      ) : (
        <p className="mt-1 text-sm text-quiet">
          No members — this project is open to everyone in the company.
        </p>
      )}
      <p className="mt-3 text-xs text-faint">
        {!can_manage && <Lock className="mr-1 inline size-3 align-[-2px]" />}
        Created by {created_by?.name || '—'}
        {madeOn && ` · ${madeOn}`}
        {!can_manage && ' · Only project members can change these settings.'}
      </p>
    </section>
  );
}
