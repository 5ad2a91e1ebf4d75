/**
 * The forms in which the company speaks. Its endpoints know the plain one; this layer over them turns what they answer
 * and tell into any other that clients have to understand.
 */
import { pick } from '../chance';
import type { Records } from '../records';
import { type Context, type Endpoint, Refusal, refusalBody } from '../server/endpoints';
import { chats } from './chats';
import { days } from './days';
import { done, refusals } from './deeds';
import { events, type Told } from './events';
import { messages } from './messages';
import { people } from './people';
import type { Rules, Said } from './rules';
import { tasks } from './tasks';

/** The order counts: where a record stands is changed before what it is. */
const said: Rules = { ...chats, ...people, ...tasks, ...days, ...messages, ...done };

const PLAIN = 'plain';

/** What has several forms, with their names. */
export const FORMS: Record<string, string[]> = Object.fromEntries(
  Object.entries({ ...said, ...refusals, ...events }).map(([name, { forms }]) => [
    name,
    [PLAIN, ...Object.keys(forms)],
  ]),
);

export interface Choice {
  /** Chooses a form for everything; the same seed the same ones. None, or 0, is the plain dialect. */
  seed?: string | number | null;
  /** By the names of `FORMS`; they count more than the seed. */
  forms?: Record<string, string>;
}

/** A text is a seed, or the whole choice as JSON. */
export const choiceIn = (text = ''): Choice => (text.startsWith('{') ? JSON.parse(text) : { seed: text });

export class Dialect {
  /** The forms that are spoken now, where they are not plain. */
  spoken: Record<string, string> = {};

  /** Takes what is spoken until something else is chosen, and after a reset. */
  constructor(private readonly first: Choice = {}) {
    this.reset();
  }

  reset(): void {
    this.choose(this.first);
  }

  choose({ seed, forms = {} }: Choice): void {
    for (const [name, form] of Object.entries(forms))
      if (!FORMS[name]?.includes(form))
        throw new Refusal(422, `There is no "${name}": "${form}". GET /_/ has all forms.`);
    const hasSeed = Boolean(seed) && `${seed}` !== '0';
    const chosen = Object.entries(FORMS).map(([name, all]) => [
      name,
      forms[name] ?? (hasSeed ? pick(all, `${seed} ${name}`) : PLAIN),
    ]);
    this.spoken = Object.fromEntries(chosen.filter(([, form]) => form !== PLAIN));
  }

  /** The forms of what this answer or event says. */
  private formsIn<Form>(
    rules: Record<string, { in: string[]; forms: Record<string, Form> }>,
    where: string,
  ): Form[] {
    return Object.entries(rules).flatMap(([name, rule]) => {
      const form = rule.in.includes(where) ? rule.forms[this.spoken[name] ?? PLAIN] : undefined;
      return form ? [form] : [];
    });
  }

  private say(rules: Rules, where: string, plain: object): Said {
    const forms = this.formsIn(rules, where);
    // Forms are given what would be sent, without what JSON has no word for.
    return forms.length
      ? forms.reduce((words, form) => form(words), JSON.parse(JSON.stringify(plain)))
      : plain;
  }

  /** An endpoint that answers in this dialect. */
  speak<C extends Context>(route: string, endpoint: Endpoint<C>): Endpoint<C> {
    return async (context) => {
      try {
        const answer = await endpoint(context);
        if (answer instanceof Response) return answer;
        const words = this.say(said, route, answer);
        return typeof words === 'string' ? new Response(words) : words;
      } catch (error) {
        if (!(error instanceof Refusal)) throw error;
        const refusal = { status: error.status, body: refusalBody(error) };
        const { status, body } = this.say(refusals, route, refusal);
        return Response.json(body, { status });
      }
    };
  }

  /** The events that stand for a plain one. */
  tell(plain: Told, records: Records): Told[] {
    const told = [{ ...plain, data: this.say(messages, plain.event, plain.data) }];
    return this.formsIn(events, plain.event).reduce(
      (all: Told[], form) => all.flatMap((one) => form(one, records)),
      told,
    );
  }
}
