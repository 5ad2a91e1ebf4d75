/*
 * Tells whether an announcement is less than 72 hours old.
 */
import { parseServerTimestamp } from '../../core/time';
import type { Announcement } from '../state/records';

const NEW_MS = 72 * 60 * 60_000;

/**
 * An unreadable time becomes NaN, and that comparison is false.
 */
export const isNew = ({ created_at }: Announcement, now: number): boolean =>
  now - Date.parse(parseServerTimestamp(created_at) ?? '') < NEW_MS;
