/** What the tests of the chat share: employees who ask, and what the server tells of it. */
import type { SentEvent } from '../../client';
import { testCompany } from '../../testing';

// biome-ignore lint/suspicious/noExplicitAny: the tests say what they expect of an answer.
export type Data = any;

export function testChat() {
  const server = testCompany();

  /** A request below `/chat`; refusals throw. */
  const as = async (email: string, method: string, path: string, body?: object): Promise<Data> =>
    (await server.controls.as<{ data: Data }>(email, method, `/chat${path}`, body)).data;

  return {
    as,
    server,
    /** The events that a deed makes the server send. */
    async told(deed: () => Promise<unknown>): Promise<(SentEvent & { data: Data })[]> {
      const before = (await server.controls.events()).length;
      await deed();
      return (await server.controls.events()).slice(before);
    },
    /** Of a colleague or a channel, in the list of conversations. */
    async rowOf(email: string, id: number): Promise<Data> {
      const { contacts, groups } = await as(email, 'GET', '/contacts');
      return [...contacts, ...groups].find((row) => row.id === id);
    },
  };
}

export const names = (events: SentEvent[]) => events.map(({ channel, event }) => `${channel} ${event}`);
