/*
 * Draws a project's icon as an image from the icon service, or as a folder in the same colour when
 * there is no address or the image failed to load. The colour is settled first, from the icon and
 * the workspace options, since both ways of drawing need it.
 */
import { Folder } from 'lucide-react';
import { useState } from 'react';
import { servers } from '../../core/config';
import type { Project } from '../data/records';
import { useProjectOptions } from './options';
import { projectColour } from './record';

/** Where the icon "set:name" is drawn. */
function addressOf(id: string, colour: string): string | undefined {
  const [set, name] = id.split(':');
  if (!servers.icons || !set || !name) return undefined;
  return `${servers.icons}/${encodeURIComponent(set)}/${encodeURIComponent(name)}.svg?color=${encodeURIComponent(colour)}`;
}

interface ProjectIconProps {
  icon?: Project['icon'] | null;
  /** Pixels. */
  size?: number;
}

export function ProjectIcon({ icon, size = 16 }: ProjectIconProps) {
  const options = useProjectOptions();
  // Holds the id that failed instead of a flag, so another id is tried at once without a reset.
  const [broken, setBroken] = useState<string>();
  const id = icon?.name ?? '';
  const colour = projectColour(icon?.color, options);
  const address = id === broken ? undefined : addressOf(id, colour);
  if (!address) return <Folder size={size} color={colour} aria-hidden />;
  return (
    <img
      src={address}
      alt=""
      draggable={false}
      width={size}
      height={size}
      onError={() => setBroken(id)}
      className="shrink-0"
    />
  );
}
