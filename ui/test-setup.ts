import { cleanup, configure } from '@testing-library/react';
import { afterEach } from 'vitest';

/** A busy machine is slow, not wrong. */
configure({ asyncUtilTimeout: 5000 });

/** No test of the interface reaches a server. The network's own probe is answered, so that every test starts online. */
globalThis.fetch = async (input) => {
  if (String(input).endsWith('/up')) return new Response(null, { status: 204 });
  throw new TypeError(`Nothing answers ${input} in this test`);
};
navigator.sendBeacon = () => true;

/** Nothing comes into sight without a layout. */
globalThis.IntersectionObserver = class {
  observe() {}
  unobserve() {}
  disconnect() {}
} as unknown as typeof IntersectionObserver;

afterEach(cleanup);

/** There is no layout here, and a long list draws only what there is room for. */
Object.defineProperty(HTMLElement.prototype, 'clientHeight', { configurable: true, get: () => 1000 });
