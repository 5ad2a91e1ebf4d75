import { TIMINGS } from '../config';
import { type Reading, type RequestOptions, request } from './request';

type Options = Omit<RequestOptions, 'method' | 'body' | 'service'>;

/**
 * The requests of one service, named in the log by its tag. They are repeated while the failure may pass, end the session
 * on 401, and tell the employee of a failure that was not repeated. A refusal that comes as an answer is the caller's.
 * `ownOptions` is called before each request.
 */
export function createApiClient(service = 'API', ownOptions: () => Options = () => ({})) {
  const send = <Body>(path: string, options: RequestOptions & Reading<Body>) =>
    request<Body>(path, {
      timeout: TIMINGS.API_REQUEST_TIMEOUT,
      accepts: () => true,
      ...ownOptions(),
      ...options,
      service,
    });
  const withBody =
    (method: RequestOptions['method']) =>
    <Body>(path: string, body?: unknown, options?: Options & Reading<Body>) =>
      send<Body>(path, { ...options, method, body });
  return {
    request: send,
    get: <Body>(path: string, options?: Options & Reading<Body>) =>
      send<Body>(path, { ...options, method: 'GET' }),
    post: withBody('POST'),
    put: withBody('PUT'),
    delete: withBody('DELETE'),
  };
}
