import { CodeXml, FileText, Inbox, Lightbulb, ListTodo, type LucideIcon, Mail } from 'lucide-react';

/** What the employee can begin with. Each waits in the composer for the rest of the words. */
export const STARTER_PROMPTS: readonly { Icon: LucideIcon; label: string; prompt: string }[] = [
  {
    Icon: ListTodo,
    label: "What's on my plate?",
    prompt: "What's on my plate today? Prioritise my tasks and meetings.",
  },
  {
    Icon: FileText,
    label: 'Wrap up my day',
    prompt: "Write my daily summary from today's work so I can check out.",
  },
  { Icon: ListTodo, label: 'Turn notes into tasks', prompt: 'Turn these notes into tasks:\n\n' },
  {
    Icon: Inbox,
    label: 'What did I miss?',
    prompt: 'What did I miss? Catch me up on my unread messages.',
  },
  { Icon: FileText, label: 'Weekly report', prompt: 'Write my weekly report.' },
  { Icon: Mail, label: 'Write an email', prompt: 'Help me write a clear, friendly email to ' },
  {
    Icon: ListTodo,
    label: 'Plan my week',
    prompt: 'Plan my week around my tasks, deadlines and meetings.',
  },
  { Icon: CodeXml, label: 'Review code', prompt: 'Review this code for bugs and readability:\n\n' },
  { Icon: Lightbulb, label: 'Explain something', prompt: 'Explain this simply, with an example: ' },
];

/** A prompt in front of what was written already, which is what it is about. It takes the place of another prompt. */
export function begun(prompt: string, written: string): string {
  const { length = 0 } = STARTER_PROMPTS.find((one) => written.startsWith(one.prompt))?.prompt ?? '';
  const about = written.slice(length).trimStart();
  return about && !/\s$/.test(prompt) ? `${prompt}\n\n${about}` : prompt + about;
}
