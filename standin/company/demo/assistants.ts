/** What answers in chats without being an employee. Its ids are below zero, so that they are nobody's. */
export const assistants = [
  { id: -1, name: 'GPT', slug: 'rivive-tasks', icon: 'people/assistant.svg' },
] as const;
