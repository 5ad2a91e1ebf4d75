/** Whether somebody writes in English, for which the assistant's word lists are made, or in another language. */

/** Words that hardly any other language has, and which few English sentences lack. */
const ENGLISH = new Set(
  'the to my and with you your that this these those how what when where why which who please are should would could does did it its from about has be is of for'.split(
    ' ',
  ),
);

/** Small words and answers that no English sentence has. */
const FOREIGN = new Set(
  [
    "le la les une des du aux et avec sur dans mon ma mes que qui je tu il elle ce cette moi lui pour oui ouais d'accord vas-y parfait",
    'der die das den dem ein eine einen einer und mit auf bitte mir mich mein meine meinen zu zur zum ist nicht von bis ich ja klar genau gerne',
    'neue neuer neues aufgabe termin besprechung nachricht erinnerung mittagspause feierabend',
    'el los las una un para con por mi mis en del al lo se es si claro vale adelante perfecto tarea tareas nueva nuevo mensaje escribe',
    'os uma um em meu minha da dos sim certo gli di mio mia che va bene',
    'ko ki ka ke karo kar mujhe hai hoon hain dena',
    'het een voor naar mijn och og ett et med til dla nie tak bir ve evet',
  ].flatMap((language) => language.split(' ')),
);

/** More of the words are foreign than English. Names and titles in the other language may stand among them. */
export function isForeign(text: string): boolean {
  const words = text.toLowerCase().match(/[\p{L}\p{M}]+(?:['-][\p{L}\p{M}]+)*/gu) ?? [];
  const foreign = words.filter((word) => FOREIGN.has(word) || /[^a-z'-]/.test(word));
  return foreign.length > words.filter((word) => ENGLISH.has(word)).length;
}
