/** The speech-to-text service, as the desktop process asks it. */
import { Hono } from 'hono';
import { transcriptOf } from '../api/chatbot';
import { Refusal, readFields } from './endpoints';

const refusal = (message: string) => ({ error: { message } });

export const speech = new Hono().post('/openai/v1/audio/transcriptions', async (c) => {
  if (!/^Bearer ./.test(c.req.header('authorization') ?? ''))
    return c.json(refusal('No key was given.'), 401);
  try {
    return c.json({ text: await transcriptOf((await readFields(c.req))?.file) });
  } catch (error) {
    // A `Refusal` from reading the fields or from the transcript becomes a 400 in the error shape
    // of this service. Other errors are rethrown, so they are not mistaken for a missing
    // recording.
    if (error instanceof Refusal) return c.json(refusal('There is no recording in the request.'), 400);
    throw error;
  }
});
