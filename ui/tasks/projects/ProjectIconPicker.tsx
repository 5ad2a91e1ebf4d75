/*
 * Lets someone choose the colour and the drawing of a project's icon in a popover. The value
 * coming in may lack either part, so it is first completed from the options and the built-in
 * defaults. A choice replaces one part of that complete icon and hands the whole of it to
 * `onChange`. Nothing chosen is kept here: the marked colour and drawing follow `value`, so the
 * parent has to pass the new one back.
 */
import { type ReactElement, useState } from 'react';
import { cn, Popover, PopoverContent, PopoverTrigger } from '../../core/controls';
import type { Project, ProjectOptions } from '../data/records';
import { useProjectOptions } from './options';
import { ProjectIcon } from './ProjectIcon';
import { DEFAULT_COLOUR, DEFAULT_ICON, projectColour, projectIconDefaults } from './record';

/**
 * Both parts are present, so whoever saves an icon never has to deal with half of one.
 */
type Icon = Required<NonNullable<Project['icon']>>;

/** The icon of a project for which none was chosen. */
export const iconOrDefault = (icon: Project['icon'] | null, options: ProjectOptions = {}): Icon => ({
  name: icon?.name || options.default_icon || DEFAULT_ICON,
  color: projectColour(icon?.color, options),
});

/** "rocket 2" of "solar:rocket-2-bold-duotone" */
const nameOf = (id: string): string =>
  (id.split(':')[1] ?? id).replace(/-bold-duotone$/, '').replaceAll('-', ' ');

/**
 * An empty list counts as a missing one, otherwise the grid would have nothing to choose from.
 */
const filled = (list: string[] | undefined, otherwise: string[]): string[] =>
  list?.length ? list : otherwise;

interface ProjectIconPickerProps {
  value: Project['icon'] | null;
  onChange(icon: Icon): void;
  children: ReactElement;
}

export function ProjectIconPicker({ value, onChange, children }: ProjectIconPickerProps) {
  const [isOpen, setOpen] = useState(false);
  const options = useProjectOptions();
  const current = iconOrDefault(value, options);
  // Hex colours are compared without regard to case: #ef4444 and #EF4444 are the same choice.
  const isCurrent = (colour: string) => colour.toLowerCase() === current.color.toLowerCase();
  // The default colour is put in front of the list below, so it is taken out here. Left in, it
  // would show twice and give two buttons the same key.
  const colours = filled(options?.icon_colors, projectIconDefaults.icon_colors).filter(
    (colour) => colour.toLowerCase() !== DEFAULT_COLOUR.toLowerCase(),
  );

  return (
    <Popover open={isOpen} onOpenChange={setOpen}>
      <PopoverTrigger>{children}</PopoverTrigger>
      {/* Whoever looks at the icons in the middle of a name writes on in it. */}
      <PopoverContent align="start" aria-label="Project icon" data-only-read className="w-68">
        <div className="grid grid-cols-8 justify-items-center border-b border-line p-1">
          {[DEFAULT_COLOUR, ...colours].map((colour) => (
            <button
              key={colour}
              type="button"
              aria-label={`Colour ${colour}`}
              aria-pressed={isCurrent(colour)}
              onClick={() => onChange({ ...current, color: colour })}
              className="ring-inside grid size-8 place-items-center rounded-md"
              style={{ color: colour }}
            >
              <span
                className={cn(
                  'size-4.5 rounded-full bg-current',
                  isCurrent(colour) && 'ring-2 ring-current ring-offset-2 ring-offset-surface',
                )}
              />
            </button>
          ))}
        </div>
        <div className="scroll-bare grid max-h-42 grid-cols-8 justify-items-center p-1">
          {filled(options?.icons, projectIconDefaults.icons).map((id) => (
            <button
              key={id}
              type="button"
              aria-label={nameOf(id)}
              title={nameOf(id)}
              aria-pressed={id === current.name}
              onClick={() => {
                // A drawing ends the choice and closes the popover, while a colour leaves it open,
                // so that the drawings can be seen in the new colour before one is picked.
                setOpen(false);
                onChange({ ...current, name: id });
              }}
              className="ring-inside grid size-8 place-items-center rounded-md transition-colors hover:bg-hover aria-pressed:bg-selected"
            >
              <ProjectIcon icon={{ name: id, color: current.color }} size={18} />
            </button>
          ))}
        </div>
      </PopoverContent>
    </Popover>
  );
}
