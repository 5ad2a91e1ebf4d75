/** What the server keeps of each employee's assistant. */

export interface Fact {
  id: number;
  client_id: string;
  scope: string;
  category: string;
  subject: string;
  value: string;
  source: string | null;
  origin: string;
  created_at: string;
  updated_at: string;
  last_used_at: string | null;
  use_count: number;
}

/** Ids are the client's own, or the server's; those of messages and facts may begin with an "s". */
export const isNamed = ({ id, client_id }: { id: number; client_id: string }, name = ''): boolean =>
  client_id === name || String(id) === name || `s${id}` === name;

export interface SavedMessage {
  id: number;
  client_id: string;
  [field: string]: unknown;
}

export interface SavedConversation {
  id: number;
  client_id: string;
  title: string;
  created_at: string;
  updated_at: string;
  messages: SavedMessage[];
}

export interface AssistantRecords {
  settings: Record<string, unknown>;
  memory: Fact[];
  conversations: SavedConversation[];
  closedTurns: Set<string>;
}

const SETTINGS = {
  custom_instructions: '',
  memory_enabled: true,
  work_data_enabled: true,
  daily_briefing: true,
  chat_agent: true,
};

const empty = (): AssistantRecords => ({
  settings: { ...SETTINGS },
  memory: [],
  conversations: [],
  closedTurns: new Set(),
});

/** By employee id. */
export type Assistants = Map<number, AssistantRecords>;

export function assistantOf(assistants: Assistants, employee: number): AssistantRecords {
  const records = assistants.get(employee) ?? empty();
  assistants.set(employee, records);
  return records;
}
