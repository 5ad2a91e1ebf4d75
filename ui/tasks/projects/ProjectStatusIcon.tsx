/*
 * Draws an archive box for an archived project and hands the remaining statuses, which tasks have
 * too, to StatusIcon.
 */
import { Archive } from 'lucide-react';
import { StatusIcon } from '../glyphs';
import type { ProjectUiStatus } from './record';

interface ProjectStatusIconProps {
  status: ProjectUiStatus;
  /** Pixels. */
  size?: number;
}

export function ProjectStatusIcon({ status, size = 14 }: ProjectStatusIconProps) {
  if (status === 'archived') return <Archive size={size} className="text-faint" aria-hidden />;
  return <StatusIcon status={status} size={size} />;
}
