/*
 * Shows the controls of a form in their various states, then pills, an editable name, a disclosure
 * and two kinds of tabs. Controls that need a value from outside have their own state here, so
 * they react when used; the plain inputs, checkboxes and switches keep theirs themselves. Some
 * looks are fixed in place with classes, such as the focus ring on one input, so that they show
 * without real focus.
 */
import { Calendar, Images, MessageSquare, MessagesSquare } from 'lucide-react';
import { useState } from 'react';
import { Pill } from '../Button';
import { Checkbox, Switch } from '../Checkbox';
import { PillGroup, RadioGroup } from '../Choices';
import { CodeBoxes } from '../CodeBoxes';
import { Disclosure } from '../Disclosure';
import { Field, Input, Select } from '../Fields';
import { InlineRename } from '../InlineRename';
import { SearchField } from '../SearchField';
import { SearchSelect } from '../SearchSelect';
import { Tabs } from '../Tabs';
import { FormDialog } from './FormDialog';
import { STATUS } from './glyphs';
import * as people from './people';
import { Exhibit } from './Section';

/**
 * as const keeps the values as literals, and the type of the who state is read from them. A new
 * entry here widens that type by itself.
 */
const WHO = [
  { value: 'anyone', label: 'Anyone' },
  { value: 'me', label: 'Assigned to me' },
  { value: 'nobody', label: 'Unassigned' },
] as const;

/**
 * The name serves as both value and label, so changing a word here also changes the value: the
 * ordering state starts as 'Smart' and has to match one of these.
 */
const ORDERINGS = ['Smart', 'Newest', 'Oldest', 'Priority', 'Due date'].map((name) => ({
  value: name,
  label: name,
}));

/**
 * A person is picked by name alone, so two people with the same name could not be told apart here.
 */
const PEOPLE = people.EVERYBODY.map(({ name }) => ({ value: name, label: name }));

/**
 * Everything in here works on its own: the search filters no list, and the ordering sorts none.
 */
export function Fields() {
  const [search, setSearch] = useState('weir');
  const [who, setWho] = useState<(typeof WHO)[number]['value']>('anyone');
  const [ordering, setOrdering] = useState('Smart');
  // Holds the name itself, which is why it can be shown as the text of the select without looking
  // the person up.
  const [person, setPerson] = useState(people.INES.name);
  // One string for each of the six boxes. Three are filled, so the next to be typed is index 3,
  // and that is the box the nth-child(4) classes around it paint as focused. With a different
  // number of digits here, the painted box would no longer be the next empty one.
  const [code, setCode] = useState(['4', '1', '9', '', '', '']);
  return (
    <>
      <div className="grid grid-cols-4 gap-x-5 gap-y-6 max-xl:grid-cols-2">
        <Field label="Title">
          <Input dense placeholder="What is to be done?" />
        </Field>
        <Field label="Title">
          <Input
            dense
            defaultValue="Renew the first-aid certificate"
            className="border-brand outline-2 -outline-offset-1 outline-brand"
          />
        </Field>
        <Field label="New Password" error="Password must be at least 8 characters.">
          <Input dense type="password" defaultValue="weir" aria-invalid />
        </Field>
        <Field label="Project">
          <Input dense defaultValue="Gauge 4 firmware" disabled />
        </Field>
        <Field label="Time zone">
          <Select>
            <option>Europe/London</option>
            <option>Europe/Amsterdam</option>
            <option>America/Argentina/Buenos_Aires</option>
          </Select>
        </Field>
        <Field label="Search">
          <SearchField value={search} onChange={setSearch} />
        </Field>
        <div className="space-y-2">
          <Checkbox defaultChecked>Remember me</Checkbox>
          <Checkbox>Enable automatic recording</Checkbox>
          <Checkbox defaultChecked disabled>
            Record screen
          </Checkbox>
        </div>
        <RadioGroup label="Who" choices={WHO} value={who} onChange={setWho} />
      </div>
      <div className="mt-7 flex flex-wrap items-end gap-10">
        <Exhibit caption="Verification Code">
          <span className="[&_input:nth-child(4)]:border-brand [&_input:nth-child(4)]:outline-2 [&_input:nth-child(4)]:-outline-offset-1 [&_input:nth-child(4)]:outline-brand">
            <CodeBoxes label="Verification Code" value={code} onChange={setCode} />
          </span>
        </Exhibit>
        <Exhibit caption="Ordering">
          <PillGroup label="Ordering" choices={ORDERINGS} value={ordering} onChange={setOrdering} />
        </Exhibit>
        <Exhibit caption="One of many">
          <SearchSelect
            label="Employee"
            value={person}
            onChange={setPerson}
            choices={() => PEOPLE}
            className="w-52"
          >
            {person}
          </SearchSelect>
        </Exhibit>
        <div className="flex h-7 items-center gap-6">
          <Switch defaultChecked>Sounds</Switch>
          <Switch>Mute all</Switch>
        </div>
        <FormDialog />
      </div>
      <div className="mt-7 flex flex-wrap items-start gap-10">
        <Exhibit caption="Name that can be changed">
          <Renamed />
        </Exhibit>
        <Exhibit caption="What a task has">
          <span className="flex gap-2">
            <Pill>
              {STATUS['In progress']}
              In progress
            </Pill>
            <Pill empty>
              <Calendar className="size-3.5" />
              Dates
            </Pill>
          </span>
        </Exhibit>
        <Exhibit caption="Opens and closes">
          <div className="w-52">
            <Disclosure label="Former Channels">
              <p className="px-6.5 py-1 text-sm">depot-move</p>
            </Disclosure>
          </div>
        </Exhibit>
      </div>
    </>
  );
}

/**
 * Swaps a button for a text field in a box of fixed height and width, so what stands around it
 * does not move while the name is edited.
 */
function Renamed() {
  const [name, setName] = useState('gauge-firmware');
  const [isRenaming, setRenaming] = useState(false);
  // Only brings the button back. The name is changed by setName alone, so closing without a rename
  // leaves the old one standing.
  const done = () => setRenaming(false);
  return (
    <div className="grid h-8 w-52 items-center">
      {isRenaming ? (
        <InlineRename label="Channel name" name={name} onRename={setName} onClose={done} />
      ) : (
        <button type="button" className="truncate px-1.25 text-left" onClick={() => setRenaming(true)}>
          {name}
        </button>
      )}
    </div>
  );
}

/**
 * The counts are fixed figures and do not follow from any list, nor do they change with the chosen
 * tab.
 */
const FILTERS = [
  { value: 'all', label: 'All', count: 15 },
  { value: 'todo', label: 'To do', count: 8 },
  { value: 'done', label: 'Done', count: 3 },
] as const;

/**
 * These carry an icon where the filters carry a count; both sorts go through the same Tabs, told
 * apart by look.
 */
const VIEWS = [
  { value: 'chat', label: 'Chat', icon: <MessageSquare /> },
  { value: 'files', label: 'Files & media', icon: <Images /> },
  { value: 'threads', label: 'Threads', icon: <MessagesSquare /> },
] as const;

/**
 * The two rows have separate states, so a choice in one leaves the other alone. The type of each
 * state is read from its list of tabs, so a starting value that is not in the list fails to
 * compile.
 */
export function TabRows() {
  const [filter, setFilter] = useState<(typeof FILTERS)[number]['value']>('all');
  const [view, setView] = useState<(typeof VIEWS)[number]['value']>('chat');
  return (
    <div className="flex flex-wrap gap-14">
      <Exhibit caption="Filter of a list">
        <Tabs look="filter" label="Tasks" tabs={FILTERS} value={filter} onChange={setFilter} />
      </Exhibit>
      <Exhibit caption="Views of a page">
        <Tabs look="views" label="Conversation" tabs={VIEWS} value={view} onChange={setView} />
      </Exhibit>
    </div>
  );
}
