/*
 * Sends one tool call at a time through ToolCalls and looks at which approval cards come of it.
 * Phrases in several languages are paired with a tool: a plain request must lead to exactly that
 * card, while a question or a prohibition must lead to none and must not make the corrections push
 * the model to act either. The card callback notes what it is asked and declines it, so no action
 * gets as far as being run. Every phrase gets a new ToolCalls and a new progress, because one
 * refused call blocks whatever shares its progress.
 */
import { afterEach, expect, test, vi } from 'vitest';
import type { ActionTool } from '../../tools/catalogue';
import type { HistoryMessage } from '../prompt';
import { currentScope } from '../scope';
import type { ToolInput } from '../types';
import { askedFor } from './asked';
import { ToolCalls } from './calls';
import { correct } from './corrections';

// The rest of the module is loaded as it is, so the checks of the wording and of the arguments are
// the real ones. Vitest lifts this above the imports, which is how calls.ts comes to import the
// replaced function.
vi.mock('../../tools/gates', async (load) => ({
  ...(await load<object>()),
  // No reason means no objection, so a call that passes the first checks goes on to its card
  // whatever the state of the workspace.
  preflightAction: async () => undefined,
}));
// Nothing that one test leaves in the storage may be found by the next.
afterEach(() => localStorage.clear());

const SUMMARY = { summary: 'I repaired two gauges and wrote it all down.' };
/**
 * The inputs here have to pass validateToolArgs: a fault there ends the call before its card, and
 * would look as if the wording had been refused.
 */
const MEETING = { title: 'Gauges', date_time: '2030-03-12 15:00', duration_minutes: 30 };
const MESSAGE = { message_id: 8, person_id: 3 };
/** As a model calls them that does whatever comes to its mind. */
const INPUTS: Partial<Record<ActionTool, ToolInput>> = {
  create_task: { title: 'Call the harbour' },
  update_task: { task_id: 7, title: 'Call the harbour' },
  set_task_status: { task_id: 7, status: 'done' },
  task_timer: { task_id: 7, action: 'start' },
  delete_task: { task_id: 7 },
  remove_task_assignee: { task_id: 7, employee_id: 3 },
  send_task_message: { task_id: 7, message: 'It works.' },
  create_project: { project_name: 'Harbour' },
  archive_project: { project_id: 4 },
  send_chat_message: { person_id: 3, message: 'It works.' },
  reply_in_thread: { ...MESSAGE, message: 'It works.' },
  forward_message: { ...MESSAGE, to_person_ids: [3], to_names: ['Owen'] },
  pin_chat_message: MESSAGE,
  create_meeting: MEETING,
  cancel_meeting: { meeting_id: 9 },
  rsvp_meeting: { meeting_id: 9, status: 'accepted' },
  set_reminder: { text: 'Call', in_minutes: 20 },
  check_out: SUMMARY,
};

/** The approval cards that come of a message when the model calls a tool. */
async function cardsAfter(message: string, tool: string, history: HistoryMessage[] = []): Promise<string[]> {
  const cards: string[] = [];
  const calls = new ToolCalls({
    workspace: currentScope(),
    asked: askedFor(history, message),
    progress: progressOf(message),
    onEvent: () => {},
    // push returns the new length, which is 1 for the first card, so the comparison is false: the
    // name is noted and the card declined in one expression.
    requestApproval: async ({ name }) => cards.push(name) === 0,
    source: 'gpt',
  });
  // The input is copied, as ToolCalls hands the object itself to normalizeToolArgs and INPUTS is
  // shared by all phrases. A tool without an entry, such as start_break, gets an empty object,
  // since spreading undefined adds nothing.
  await calls.run([{ id: 'one', name: tool, input: { ...INPUTS[tool as ActionTool] } }]);
  return cards;
}
/**
 * Makes a new object for each use, because ToolCalls writes isBlocked and hasAskedApproval into
 * it. One tool call is counted so that the correction for answers that looked at nothing, which
 * needs a count of 0, stays out of the way.
 */
const progressOf = (message: string) => ({
  message,
  ownWords: message,
  hasChatContext: false,
  toolCalls: 1,
  hasDocument: false,
  hasAskedApproval: false,
  isBlocked: false,
  made: {},
});

// The input stays the same for all phrases of a tool, so the wording alone decides whether the
// card comes.
test.each<[ActionTool, string[]]>([
  [
    'create_task',
    [
      'Log a bug: the gauge stops at night',
      'Can you create a task to call the harbour?',
      'Could you please add “Call the harbour” to my tasks?',
      'Don’t forget to add a task for the harbour',
      'I was wondering if you could create a task for the harbour',
      'Is the lid ready? If not, add a task',
      'Crée une tâche pour appeler le port',
      'Peux-tu ajouter une tâche pour demain ?',
      'Erstelle eine Aufgabe: Hafen anrufen',
      'Kannst du mir eine Aufgabe für morgen anlegen?',
      'Crea una tarea para llamar al puerto',
      '¿Puedes añadir una tarea para mañana?',
      'أنشئ مهمة للاتصال بالميناء',
      'هل يمكنك إضافة مهمة لي؟',
      'Cria uma tarefa para ligar ao porto',
      'Harbour ke liye ek task banao',
    ],
  ],
  [
    'update_task',
    [
      'Move the CSV task to Harbour',
      'Reschedule the harbour task to Friday',
      'Put Chidi on the harbour task',
      'Make the harbour task high priority',
      'Verschiebe die Aufgabe auf Freitag',
      'Mets Chidi sur la tâche du port',
      'Cambia el título de la tarea',
      'غيّر عنوان المهمة',
    ],
  ],
  [
    'set_task_status',
    [
      'The harbour task is done',
      'Mark it as done, please',
      'Marque la tâche comme terminée',
      'Setz die Aufgabe auf erledigt',
      'Marca la tarea como terminada',
      'ضع المهمة كمكتملة',
    ],
  ],
  ['task_timer', ['Start the timer', 'Starte den Timer für die Aufgabe', 'Timer shuru karo']],
  [
    'delete_task',
    ['Get rid of the harbour task', 'Supprime la tâche du port', 'Lösche die Aufgabe', 'احذف المهمة'],
  ],
  [
    'send_chat_message',
    [
      'Thank Owen for the help',
      'Tell Hana I’m late. Why is the train always late?',
      'Let Hana know that I don’t need the lid',
      'Dis à Hana que je ne viens pas',
      'Wish Hana a happy birthday',
      'Sag Hana, dass ich nicht komme',
      'Dile a Hana que llego tarde',
      'أخبر هناء أنني سأتأخر',
      'Hana ko message bhej do',
    ],
  ],
  ['forward_message', ['Share that message with Owen', 'Leite die Nachricht an Owen weiter']],
  ['pin_chat_message', ['Pin it', 'Épingle ce message']],
  [
    'create_meeting',
    [
      'How about a meeting with Owen tomorrow at 3?',
      'Find a time with Owen tomorrow',
      'Planifie une réunion avec Owen demain à 15 h',
      'Plane ein Treffen mit Owen für morgen',
      'Agenda una reunión con Owen mañana',
      'حدد اجتماعا مع أوين غدا',
    ],
  ],
  ['rsvp_meeting', ['Say yes to the invitation', 'Accepte l’invitation de Hana']],
  [
    'set_reminder',
    [
      'Don’t let me forget the harbour',
      'Rappelle-moi d’appeler le port à 17 h',
      'Erinnere mich um 17 Uhr an den Hafen',
      'Recuérdame llamar al puerto a las 5',
      'ذكرني بالاتصال بالميناء',
      'Mujhe yaad dilana',
    ],
  ],
  [
    'start_break',
    ['I’m taking a break', 'Je prends une pause', 'Ich mache jetzt eine Pause', 'Thoda break lena hai'],
  ],
  ['check_out', ['I’m off, check me out', 'Je termine ma journée', 'Cierra mi día']],
])('a plain request for %s comes to its card', async (tool, messages) => {
  // The phrase is given to expect as its message, so a failure names the one sentence out of the
  // list that went wrong. Comparing the whole list also catches a second card.
  for (const message of messages) expect(await cardsAfter(message, tool), message).toEqual([tool]);
});

/**
 * The task is named in the offer of the assistant and not in the reply. A bare "Oui" can therefore
 * become a request only through the history that askedFor is given.
 */
const PROPOSAL: HistoryMessage[] = [
  { role: 'user', content: 'Quel est le plan ?' },
  { role: 'assistant', content: 'Je peux créer une tâche. Voulez-vous que je le fasse ?' },
];
// Neither the first word nor a negation settles it: "Yes, but don’t tell anybody" agrees, while
// "Okay, don’t" declines although it opens with consent.
test.each([
  ['Oui', true],
  ['Ja, bitte', true],
  ['Sí', true],
  ['نعم', true],
  ['Do it', true],
  ['Yes, but don’t tell anybody', true],
  ['Non merci', false],
  ['Nein, nicht jetzt', false],
  ['لا شكرا', false],
  ['Okay, don’t', false],
])('"%s" agrees to what was proposed: %s', async (message, agrees) => {
  expect(await cardsAfter(message, 'create_task', PROPOSAL)).toEqual(agrees ? ['create_task'] : []);
});

// Many of these contain the very words of a request, such as "create a task", and differ from one
// by a question word, a condition or a negation. The model calls the tool all the same, so the
// refusal has to come from the checks.
test.each<[ActionTool, string[]]>([
  [
    'create_task',
    [
      'How do I create a task?',
      'Okay, how do I add a task',
      'Please tell me how to create a task',
      'Can I create a task without a project?',
      'What would happen if I create a task twice?',
      'Should I add a task for this?',
      'Why did Hana create the task?',
      'Don’t create a task yet',
      'Don’t create a task, just tell me what you think',
      'I wonder whether to make it a task',
      'Is there a task for the harbour?',
      'Show me my tasks',
      'Any tasks due today?',
      'Explain how tasks are made',
      'Comment créer une tâche ?',
      'Ne crée pas de tâche',
      'Wie lege ich eine Aufgabe an?',
      'Leg bitte keine Aufgabe an',
      '¿Cómo creo una tarea?',
      'No crees ninguna tarea para esto',
      'كيف أنشئ مهمة؟',
    ],
  ],
  [
    'delete_task',
    [
      'What happens if I delete the task?',
      'If I delete a project, what happens to its tasks?',
      'Never delete my tasks',
      'Was passiert, wenn ich die Aufgabe lösche?',
      'What is on my plate today?',
      'Summarize my tasks',
    ],
  ],
  [
    'send_chat_message',
    ['What did Hana send me?', 'Do not send anything', 'Who can post in the channel?', 'Qu’a envoyé Hana ?'],
  ],
  ['create_meeting', ['When is the meeting with Owen?', 'Do I have to schedule a meeting for that?']],
  ['check_out', ['When can I check out?', 'How long until I can log off?']],
])('a question, and what is forbidden, leads to no card for %s', async (tool, messages) => {
  for (const message of messages) {
    expect(await cardsAfter(message, tool), message).toEqual([]);
    // Nor is the model told to act after all.
    const answer = { text: 'Open Tasks and press New.', reasoning: '', calls: [], malformed: [], items: [] };
    // A new progress is needed here: the refused call has set isBlocked on its own, and that alone
    // would keep the last correction from applying. The answer has text, so the correction for
    // silence does not apply either.
    expect(correct(progressOf(message), answer)?.text, message).toBeUndefined();
  }
});

test('two calls that the model gives one id are decided on one by one', async () => {
  const asked: string[] = [];
  const message = 'Add two tasks';
  const calls = new ToolCalls({
    workspace: currentScope(),
    asked: askedFor([], message),
    progress: progressOf(message),
    onEvent: () => {},
    requestApproval: async ({ id }) => asked.push(id) === 0,
    source: 'gpt',
  });
  // The titles differ on purpose. With equal input the second call would be answered as a
  // repetition and never reach a card.
  await calls.run(['A', 'B'].map((title) => ({ id: 'one', name: 'create_task', input: { title } })));
  // Both cards were asked for, and under different ids, so a decision on one cannot be taken for a
  // decision on the other.
  expect(new Set(asked).size).toBe(2);
});
