import { servers } from '../../core/config';

const onWebsite = (path: string): string => new URL(path, servers.website ?? servers.api).href;

export const NEW_WORKSPACE_URL = onWebsite('/new-workspace');

/** Leads others to Rivive, and tells the website who sent them. */
export const referralUrl = (employeeId: number): string => onWebsite(`/join?from=${employeeId}`);
