import * as core from '../../core/request';

/** A request about tasks or projects. An answer 401 to one is a refusal like any other, and ends no session. */
export const request = <Body>(
  path: string,
  options?: core.RequestOptions & core.Reading<Body>,
): Promise<Body> => core.request(path, { endsSession: false, ...options });
