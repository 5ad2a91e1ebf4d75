/*
 * Checks, against one test company, that recordings are turned into words at two addresses and
 * that opening an announcement marks it as read. Both tests sign in and speak to the server over
 * HTTP, the first with forms of its own making and the second through the helper `ask`.
 */
import { expect, test } from 'vitest';
import { testCompany } from '../testing';

const server = testCompany();

test('a voice note of the demo company is put into words, for pages and for the desktop process', async () => {
  const sound = await server.controls.file('tarnfield-files/VAVIRORORO/demo/voice_074000.wav');
  // The field is a parameter because the two addresses expect different names. No content type is
  // set by hand: `fetch` adds it with the boundary of the form.
  const send = async (path: string, field: string, recording: Uint8Array<ArrayBuffer>) => {
    const body = new FormData();
    body.set(field, new File([recording], 'voice.webm'));
    const headers = { authorization: `Bearer ${await server.signIn()}` };
    return (await fetch(`${server.company.url}${path}`, { method: 'POST', headers, body })).json();
  };
  const words = 'Take the long one. Nobody needs it before Thursday.';
  expect(await send('/api/v1/employee/chatbot/transcribe', 'audio', sound)).toEqual({ transcript: words });
  const speech = '/openai/v1/audio/transcriptions';
  expect(await send(speech, 'file', sound)).toEqual({ text: words });
  // Without its first nine bytes the recording is no longer recognised, so its size is told
  // instead of its words.
  expect(await send(speech, 'file', sound.slice(9))).toEqual({ text: expect.stringContaining('71 kB') });
  // The file under the wrong name counts as missing, and this address reports that as an `error`
  // object.
  expect(await send(speech, 'audio', sound)).toEqual({ error: { message: expect.any(String) } });
});

test('an announcement is read once it was opened', async () => {
  const token = await server.signIn();
  const list = async () => (await server.ask('GET', '/announcements', undefined, token)).body.data.data;
  const [news] = await list();
  expect(news.is_read).toBe(false);
  const opened = await server.ask('GET', `/announcements/${news.id}`, undefined, token);
  // The answer to the opening already says that it is read; the second call of `list` shows that
  // this was kept.
  expect(opened.body.data).toMatchObject({ title: news.title, is_read: true });
  expect((await list())[0].is_read).toBe(true);
});
