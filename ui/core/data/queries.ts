import {
  CancelledError,
  keepPreviousData,
  notifyManager,
  type Query,
  QueryClient,
  type QueryFunction,
  type QueryKey,
  useQuery,
} from '@tanstack/react-query';
import { listen } from '../events';
import { apiErrorText, classifyApiError, isRetryableErrorCode, sleep } from '../request';
import { useOptionalAuthContext } from '../session';
import { coalesce } from './coalesce';
import { forgetOnWorkspaceChange, StaleAnswer } from './workspace';

// By default screens hear of an answer a task later: too late for a text that is being typed, and for a test's clock.
notifyManager.setScheduler(queueMicrotask);

/** What this page remembers of the server, until the workspace changes. */
export const queryClient = new QueryClient({
  defaultOptions: {
    queries: {
      staleTime: Number.POSITIVE_INFINITY,
      gcTime: Number.POSITIVE_INFINITY,
      // The requests themselves repeat what is worth it, and say that there is no network.
      retry: false,
      networkMode: 'always',
      refetchOnReconnect: false,
      refetchOnWindowFocus: false,
    },
  },
});

forgetOnWorkspaceChange(() => queryClient.clear());
listen('answers:forget', () => queryClient.resetQueries());

const refreshes = new WeakMap<Query, () => Promise<void>>();

/** When what could not be had is requested again: a list that lacks what was just submitted looks as if that were lost. */
const AGAIN_MS = [2000, 10_000, 60_000];

/** What the server refuses it would refuse again, with another notice each time. */
function isWorthAgain(query: Query): boolean {
  const { status, error } = query.state;
  if (status !== 'error' || !query.isActive()) return false;
  const { code } = classifyApiError(error);
  return isRetryableErrorCode(code) || code === 'RATE_LIMITED';
}

async function invalidateAnswer(query: Query, [pause, ...pauses] = AGAIN_MS): Promise<void> {
  query.invalidate();
  // An answer that is under way may not know of the change, and would count as fresh.
  await query.promise?.catch(() => {});
  query.invalidate();
  // Once it is forgotten, another one with its key is new anyway.
  const refresh =
    refreshes.get(query) ??
    coalesce(() => queryClient.refetchQueries({ predicate: (one) => one === query, type: 'active' }));
  refreshes.set(query, refresh);
  await refresh();
  if (!pause || !isWorthAgain(query)) return;
  await sleep(pause);
  if (isWorthAgain(query)) await invalidateAnswer(query, pauses);
}

/**
 * Has every view that shows an answer request it again, once for all calls that come together, and all others as soon as
 * they show it. A key names all answers whose keys begin so; without one, all there are.
 */
export function invalidate(...queryKey: QueryKey): void {
  for (const query of queryClient.getQueryCache().findAll({ queryKey })) void invalidateAnswer(query);
}

listen('pusher:resumed', () => invalidate());

export interface QueryOptions<V> {
  /** Names the answer, with everything that it depends on. */
  queryKey: QueryKey;
  queryFn: QueryFunction<V>;
  /** For how many milliseconds it is good enough; until it is outdated when left out. */
  staleTime?: number;
  /** For how many milliseconds it is kept when nobody shows it: 0 where the key holds a typed text. */
  gcTime?: number;
  enabled?: boolean;
  /** Shows the answer of the key before until there is one of this key. */
  keepsFormer?: boolean;
}

/** The same outside of components: what is known and good enough, else the server's answer. */
export async function fetchAnswer<V>(options: QueryOptions<V>): Promise<V> {
  try {
    return await queryClient.fetchQuery(options);
  } catch (error) {
    throw error instanceof CancelledError ? new StaleAnswer() : error;
  }
}

/** What is known for a key, at once and however old, while a request brings what is missing or out of date. */
export function useAnswer<V>({ keepsFormer, ...options }: QueryOptions<V>) {
  // A screen that is not drawn anew would stay with the answers of the workspace that was left.
  useOptionalAuthContext();
  const { data, error, isLoading, isFetching, isStale, isPlaceholderData, refetch } = useQuery(
    { ...options, ...(keepsFormer && { placeholderData: keepPreviousData }) },
    queryClient,
  );
  const isMissing = data === undefined;
  return {
    value: data,
    /** The value is that of the key before. */
    isFormer: isPlaceholderData,
    /** Both are about a missing value only. */
    loading: isMissing && isLoading,
    error: isMissing && error ? apiErrorText(error) : null,
    isRequesting: isFetching,
    /** Something has changed since. It is requested again soon. */
    isOutdated: isStale,
    reload: refetch,
  };
}
