import { queryClient, useAnswer } from '../../core/data/queries';
import { watchWorkspace } from '../../core/data/workspace';
import { sleep } from '../../core/request';
import { openLink } from '../../core/window/links';
import { googleMeetApi, type PlatformConnectionStatus, zoomApi } from './client';

/** Services that hold meetings. Google's also brings its calendar. */
export type Service = 'google_meet' | 'zoom';

export const SERVICES = {
  google_meet: { name: 'Google Meet', api: googleMeetApi },
  zoom: { name: 'Zoom', api: zoomApi },
} as const;

/** A service that is not known here goes by the server's name for it. */
export const serviceName = (platform: string): string =>
  SERVICES[platform as Service]?.name ??
  platform.replaceAll('_', ' ').replace(/\b[a-z]/g, (letter) => letter.toUpperCase());

const POLL = 3_000;
const PATIENCE = 300_000;

const keyOf = (service: Service) => ['calendar account', service];

/** Whether the employee has connected their account; unknown while that loads. */
export const useConnection = (service: Service) =>
  useAnswer({
    queryKey: keyOf(service),
    queryFn: () => SERVICES[service].api.getStatus(),
    staleTime: 30 * 60_000,
  });

const remember = (service: Service, status: PlatformConnectionStatus) =>
  queryClient.setQueryData(keyOf(service), status);

/** Opens the page on which the employee allows the use of their account. */
export async function openAuthPage(service: Service): Promise<void> {
  await openLink(await SERVICES[service].api.getAuthUrl());
}

/** Who waits for a service now: the last one to come. */
const waiting = new Map<Service, object>();

/** Ends with true once the employee has done so, with false when that takes too long or nobody waits any more. */
export async function waitForConnection(service: Service, signal?: AbortSignal): Promise<boolean> {
  const hasWorkspaceChanged = watchWorkspace();
  const wait = {};
  waiting.set(service, wait);
  const isOver = () => signal?.aborted || waiting.get(service) !== wait || hasWorkspaceChanged();
  const end = Date.now() + PATIENCE;
  while (Date.now() < end) {
    await sleep(POLL);
    if (isOver()) return false;
    const status = await SERVICES[service].api.getStatus().catch(() => undefined);
    if (!status?.connected || isOver()) continue;
    remember(service, status);
    return true;
  }
  return false;
}

export async function disconnect(service: Service): Promise<void> {
  await SERVICES[service].api.disconnect();
  remember(service, { connected: false });
}
