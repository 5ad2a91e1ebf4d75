/*
 * Renders one scrolling page that shows the controls section by section, under a header with the
 * marks in several sizes. Most sections come from the `gallery` folder; the colours and the type
 * sizes are drawn here from two constant tables. The page keeps no state of its own and takes no
 * props. The tables stand below the component that leads to them, which works because they are
 * read only when it renders, after the module has run.
 */
import { resolveAssetUrl } from '../assets';
import { Mark, Wordmark } from './Brand';
import { Badges, People } from './gallery/Badges';
import { Buttons } from './gallery/Buttons';
import { Dialogs, Toasts } from './gallery/Dialogs';
import { Emoji } from './gallery/Emoji';
import { Files } from './gallery/Files';
import { Fields, TabRows } from './gallery/Forms';
import { Lists } from './gallery/Lists';
import { Menus, Tooltips } from './gallery/Menus';
import { Section } from './gallery/Section';
import { LoadingStates, States } from './gallery/States';

/** Every control of the house in all its states, to look at and to try. */
export function Gallery() {
  return (
    <main className="scroll-y h-dvh bg-surface">
      <div className="mx-auto max-w-300 px-10 pb-20">
        <header className="flex items-center gap-8 py-12">
          <Wordmark className="h-8" />
          <span className="flex-1" />
          <AppIcon className="size-16" />
          <AppIcon className="size-8" />
          <AppIcon className="size-4" />
          <Mark className="size-8 text-ink" />
          <Mark className="size-4 text-brand" />
        </header>
        <Section title="Colour">
          <Colours />
        </Section>
        <Section title="Type">
          <Type />
        </Section>
        <Section title="Buttons">
          <Buttons />
        </Section>
        <Section title="Fields">
          <Fields />
        </Section>
        <Section title="Tabs">
          <TabRows />
        </Section>
        <Section title="Menus">
          <Menus />
        </Section>
        <Section title="Tooltips">
          <Tooltips />
        </Section>
        <Section title="Dialog, drawer">
          <Dialogs />
        </Section>
        <Section title="Toasts">
          <Toasts />
        </Section>
        <Section title="Badges">
          <Badges />
        </Section>
        <Section title="People">
          <People />
        </Section>
        <Section title="Emoji">
          <Emoji />
        </Section>
        <Section title="Long list">
          <Lists />
        </Section>
        <Section title="Files">
          <Files />
        </Section>
        <Section title="Loading">
          <LoadingStates />
        </Section>
        <Section title="Empty, failed">
          <States />
        </Section>
      </div>
    </main>
  );
}

/**
 * The caller must give the size through `className`, as nothing here limits the image. The empty
 * `alt` makes screen readers pass over it as decoration.
 */
function AppIcon({ className }: { className: string }) {
  return <img src={resolveAssetUrl('dedive-vaza.png')} alt="" className={className} />;
}

/**
 * Each inner list is one row of swatches, each entry a caption and its classes. The class names
 * are written out in full because Tailwind finds them by reading the source as text; one put
 * together at run time would get no style. `as const` keeps the pairs as tuples, so that both
 * halves have a known type when they are taken apart.
 */
const COLOURS = [
  [
    ['Ground', 'bg-ground border border-line'],
    ['Surface', 'bg-surface border border-line'],
    ['Line', 'bg-line'],
    ['Ink', 'bg-ink'],
    ['Quiet', 'bg-quiet'],
    ['Faint', 'bg-faint'],
    ['Brand', 'bg-brand'],
    ['Brand tint', 'bg-brand-tint'],
  ],
  [
    ['Working', 'bg-working'],
    ['On break', 'bg-break'],
    ['Late', 'bg-late'],
    ['Absent', 'bg-absent'],
    ['Info', 'bg-info'],
    ['Warning', 'bg-warning'],
    ['Danger', 'bg-danger'],
  ],
] as const;

/**
 * A row takes the caption of its first swatch as its key, here 'Ground' and 'Working', so two rows
 * must not begin with the same caption. Within a row the captions are the keys and must differ as
 * well.
 */
function Colours() {
  return (
    <div className="space-y-5">
      {COLOURS.map((row) => (
        <div key={row[0][0]} className="flex flex-wrap gap-3">
          {row.map(([name, ground]) => (
            <div key={name} className="w-22">
              <span className={`block h-11 rounded-md ${ground}`} />
              <span className="mt-1.5 block text-xs text-quiet">{name}</span>
            </div>
          ))}
        </div>
      ))}
    </div>
  );
}

/**
 * The number is only a label and the key of its line; the classes alone set the size. Whoever
 * changes what `text-2xl` means must also change the 28 beside it, and no two lines may share a
 * number.
 */
const TYPE = [
  [28, 'text-2xl font-semibold', 'Good morning, Ines'],
  [20, 'text-xl font-semibold', '60 H 18 Min'],
  [16, 'text-lg font-semibold', 'Spring site visits'],
  [15, 'text-md', 'The post is straight, the water stands at 1.42 m.'],
  [14, 'text-base', 'Confirm the crane and the road permit'],
  [13, 'text-sm', 'In progress'],
  [12, 'text-xs text-faint', 'Yesterday · Greta Olofsson'],
  [11, 'text-2xs text-quiet', 'Timesheet'],
] as const;

function Type() {
  return (
    <div className="space-y-2.5">
      {TYPE.map(([size, classes, text]) => (
        <p key={size} className="flex items-baseline gap-6">
          <span className="w-6 text-right text-xs text-faint tabular-nums">{size}</span>
          <span className={classes}>{text}</span>
        </p>
      ))}
    </div>
  );
}
