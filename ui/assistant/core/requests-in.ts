/** What of a message asks for something to be done. */
import { isForeign } from './language';
import { normalizeQuotes } from './words';

const begins = (...alternatives: string[]): RegExp =>
  new RegExp(
    `^\\W*(?:(?:hey|hi|hello|ok|okay|great|thanks|thank you|please|rivive|so|and|but|well|also|now|just|oh|actually|quick question)\\W+)*(?:${alternatives.join('|')})`,
    'i',
  );
const WH = 'how|what|when|where|which|who|why|whether|if(?! you (?:can|could|would|might)\\b)';

/** "How do I create a task?" asks for no task. "Can you create one?" and "How about a call?" do. */
const QUESTION = begins(
  "(?:how|what)(?:'s|'re)?\\b(?! (?:about|i (?:need|want))\\b)",
  "why\\b(?! (?:not|don't (?:you|we))\\b)",
  'which|whose|whom|who\\b',
  "(?:when|where)(?:'s|\\s+(?:is|are|was|were|do|does|did|has|have|can|could|will|would|should|am))\\b",
  "(?:is|are|was|were|am|does|did|has|isn't|aren't|wasn't|doesn't|didn't|hasn't)\\b(?! (?:it possible|you able)\\b)",
  '(?:do|have|had|should|must|may|might) (?:i|we|you|he|she|they|people)\\b(?! (?:mind|have time))',
  '(?:can|could|will|would)\\b(?! (?:you|we|someone|i (?:have|get|ask)|it be possible|be (?:good|great|nice))\\b)',
  `(?:(?:can|could|would|will) you (?:please )?)?(?:tell|show|teach|explain(?: to)?) me (?:${WH})\\b`,
  `(?:(?:can|could|would|will) you (?:please )?)?(?:explain|describe) (?:${WH})\\b`,
  `i (?:wonder|was wondering|(?:just )?want to know|'?d like to know|don't (?:know|understand)) (?:${WH})\\b`,
  '(?:if|any)\\b.*\\?\\s*$',
  // These only look, unless more follows.
  '(?:(?:show|list|display)\\b|tell me about\\b)(?!.*\\b(?:and|then)\\b)',
);
/** Up to the next comma: "Don't create it, just tell me". "Don't forget to call" asks for something. */
const FORBIDDEN =
  /\b(?:don'?t|do not|never|no need to)\b(?! (?:forget|let me forget|hesitate|worry)\b)[^,.;!?\n]*/gi;

const FOREIGN_REQUEST =
  /^[^\p{L}]*(?:(?:peux|pourrais|veux)-tu|(?:pouvez|pourriez|voulez)-vous|tu (?:peux|pourrais)|vous pou[vr]\w+|(?:kannst|könntest|würdest) du|(?:können|könnten|würden) sie|puedes?|podr[ií]as?|me puedes?|pode(?:s|ria)?|puoi|potresti|può|kun je|kan je|kunt u|(?:هل )?(?:يمكنك|تستطيع|ممكن|بإمكانك))/iu;
/** In what is told of others, after a comma or "that", nothing is forbidden. */
const FOREIGN_FORBIDDEN =
  /^(?:(?!,|:|(?<!\p{L})(?:que|qu'|dass|että|że|что|أن|إن)).)*?(?:(?<!\p{L})(?:ne|pas|jamais|nein|nicht|kein\p{L}*|nie|niemals|no|nunca|não|non|niet|geen|لا)(?!\p{L})|(?<!\p{L})n')/iu;
const FOREIGN_FORGET = /oubli|vergiss|vergesst|olvid|esque[cç]|dimentic|vergeet|تنس/iu;
const FOREIGN_THANKS = /^[^\p{L}]*(?:merci(?! de)|danke|vielen dank|gracias|obrigad\w|grazie|شكرا)[^,]*/iu;

const sentencesOf = (text: string): string[] => text.split(/(?<=[.!?;؟？。])\s+|\n+/);

function requestIn(sentence: string): string {
  if (!isForeign(sentence)) return QUESTION.test(sentence) ? '' : sentence.replace(FORBIDDEN, '');
  const isQuestion = /[?؟？]\W*$/.test(sentence) && !FOREIGN_REQUEST.test(sentence);
  const isForbidden = FOREIGN_FORBIDDEN.test(sentence) && !FOREIGN_FORGET.test(sentence);
  return isQuestion || isForbidden ? '' : sentence.replace(FOREIGN_THANKS, '');
}

/** A letter to work on. What it asks for, it asks of its readers. */
const LETTER = /(?<=[\n:]\s*)dear\b.*/is;

/** The message without its questions, without what it forbids and without a letter in it. With straight quotes. */
export const requestsIn = (message: string): string =>
  sentencesOf(normalizeQuotes(message).replace(LETTER, '')).map(requestIn).filter(Boolean).join('\n');

/** What the employee does not want, one after the other. */
export const forbiddenIn = (message: string): string[] => normalizeQuotes(message).match(FORBIDDEN) ?? [];
