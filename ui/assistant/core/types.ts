/** What the parts of the assistant hand to each other. */

/** What a tool answers. */
export interface ToolResult {
  /** For the model, with the ids that it may act on in brackets. */
  text: string;
  /** A few words for the employee. */
  summary: string;
  undo?: ToolUndo;
  document?: AssistantDocument;
}

/** Takes back what a tool did. It is offered once, and never stored. */
export interface ToolUndo {
  label: string;
  /** Ends with a short sentence for the employee. */
  run(): Promise<string>;
}

export interface AssistantDocument {
  title: string;
  markdown: string;
  format: 'docx' | 'pdf' | 'md';
}

export type ToolInput = Record<string, unknown>;

/** What happens while the assistant works on an answer, in its order. */
export type RunEvent =
  | { type: 'reasoning' | 'text'; delta: string }
  /** All of the reply so far is void. */
  | { type: 'text-reset' }
  /** An action waits for the employee's decision. */
  | { type: 'tool-approval'; id: string; name: string; input: ToolInput; preview: string }
  | { type: 'tool-start'; id: string; name: string; input: ToolInput }
  | ({ type: 'tool-end'; id: string; name: string } & ToolEnd);

/** Declined, failed, or done with its result. */
export interface ToolEnd {
  denied?: true;
  error?: string;
  summary?: string;
  /** The text of the result. */
  output?: string;
  undo?: ToolUndo;
  document?: AssistantDocument;
}

/** One call of a tool as the employee sees it, stored with its message. */
export interface ToolStep {
  id: string;
  name: string;
  input: ToolInput;
  status: 'approval' | 'running' | 'done' | 'denied' | 'error' | 'undone';
  preview?: string;
  summary?: string;
  output?: string;
  error?: string;
  /** While taking back is offered. */
  undoLabel?: string;
  document?: AssistantDocument;
}

export interface AssistantAttachment {
  id: string;
  name: string;
  kind: 'image' | 'pdf' | 'text';
  mimeType: string;
  /** Bytes. */
  size: number;
  /** Of an image or PDF, until the message is stored. */
  dataUrl?: string;
  text?: string;
}

export interface AssistantMessage {
  id: string;
  role: 'user' | 'assistant';
  content: string;
  /** What the employee has written of it, where that is not all: what others have written asks for nothing. */
  ownWords?: string;
  reasoning?: string;
  tools?: ToolStep[];
  attachments?: AssistantAttachment[];
  /** Milliseconds until the first words. */
  thoughtMs?: number;
  /** The employee ended it before it was finished. */
  stopped?: true;
  vote?: 'up' | 'down';
  turnId?: string;
  /** While it is being written. */
  isStreaming?: true;
  startedAt?: number;
}

export type ResponseMode = 'auto' | 'fast' | 'thinking';
export type ReasoningEffort = 'minimal' | 'low';

/** What a request to the model is for. */
export type ModelFeature =
  'chat' | 'briefing' | 'chat_agent' | 'guard' | 'title' | 'memory' | 'knowledge_import';
