import { afterEach } from 'vitest';

/** No test of the interface reaches a server. The network's own probe is answered, so that every test starts online. */
globalThis.fetch = async (input) => {
  if (String(input).endsWith('/up')) return new Response(null, { status: 204 });
  throw new TypeError(`Nothing answers ${input} in this test`);
};
navigator.sendBeacon = () => true;

/** By this global the testing library takes its pages down after each test. */
Object.assign(globalThis, { afterEach });
