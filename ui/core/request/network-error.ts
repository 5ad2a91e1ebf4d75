/** A request could not leave, or no answer could come back. */
export class NetworkError extends Error {
  override name = 'NetworkError';

  constructor(message = 'No internet connection') {
    super(message);
  }
}

export const OFFLINE_TEXT = 'No internet connection. Please check your network and try again.';
export const UNREACHABLE_TEXT = 'Network error. Please check your connection.';

/** The request client's own text for a connection that could not be made or broke. */
const TRANSPORT_FAILURE = 'Network Error';

export const isTransportFailure = (failure: unknown): boolean =>
  failure instanceof Error && failure.message === TRANSPORT_FAILURE;

export function isNetworkError(failure: unknown): boolean {
  if (!(failure instanceof Error)) return false;
  return (
    failure.name === 'NetworkError' ||
    isTransportFailure(failure) ||
    failure.message.includes('No internet connection')
  );
}
