/*
 * Runs one tool by its name. A call looks up its executor, takes the current workspace scope,
 * stops if that scope's signal has already ended, and only then passes on the input, in which ids
 * sent as text have become numbers. The executor for documents sits here too: it sends no request
 * and returns the text inside its result.
 */
import { currentScope } from '../core/scope';
import type { AssistantDocument, ToolInput, ToolResult } from '../core/types';
import { cut } from '../core/words';
import { knowledgeTools } from '../knowledge';
import { actionTools } from './act';
import type { ToolName } from './catalogue';
import type { ToolExecutor } from './executor';
import { isId, textOf } from './gates/arguments';
import { readTools } from './read';

/**
 * Typed as unknown so that `includes` takes whatever the model sent, while `satisfies` still
 * checks each entry against the document's formats.
 */
const FORMATS: readonly unknown[] = ['docx', 'pdf', 'md'] satisfies AssistantDocument['format'][];
const LONGEST_TITLE = 120;
const LONGEST_DOCUMENT = 60_000;
const SHORTEST_DOCUMENT = 20;

const createDocument: ToolExecutor = async (input) => {
  const title = cut(textOf(input.title), LONGEST_TITLE).trim() || 'Document';
  const markdown = textOf(input.content_markdown);
  if (markdown.length < SHORTEST_DOCUMENT)
    throw new Error('The document is empty — write its full content in content_markdown.');
  const format = (FORMATS.includes(input.format) ? input.format : 'docx') as AssistantDocument['format'];
  // Counted before the text is cut, so the number covers what the model wrote even where more than
  // 60,000 characters are not kept.
  const words = markdown.split(/\s+/).length;
  return {
    text: `Created the document "${title}" (${words} words). The user can download it as ${format.toUpperCase()} (or MD / DOCX / PDF) from the card. Don't repeat its content in your reply — one line saying it's ready is enough.`,
    summary: `${title} · ${words} words`,
    document: { title, markdown: cut(markdown, LONGEST_DOCUMENT), format },
  };
};

const EXECUTORS: Record<ToolName, ToolExecutor> = {
  ...readTools,
  ...actionTools,
  ...knowledgeTools,
  create_document: createDocument,
};

/** Models write ids as numbers or as text. */
const readId = (value: unknown): unknown => (isId(value) ? Number(value) : value);

function inputOf(tool: string, args: ToolInput): ToolInput {
  const input = Object.fromEntries(
    Object.entries(args).map(([name, value]) => {
      if (name.endsWith('_ids') && Array.isArray(value)) return [name, value.map(readId)];
      return [name, name.endsWith('_id') ? readId(value) : value];
    }),
  );
  // For the model the name of a project is the one that it has.
  if (tool === 'update_project') input.project_name = textOf(args.new_name) || undefined;
  return input;
}

/** Runs a tool. One that changes something has passed the gates and been approved by then. */
export async function runAssistantTool(
  name: string,
  args: ToolInput,
  signal?: AbortSignal,
): Promise<ToolResult> {
  // A plain lookup would also find inherited names such as `toString`, so only own keys count as
  // tools.
  const run = Object.hasOwn(EXECUTORS, name) ? EXECUTORS[name as ToolName] : undefined;
  if (!run) throw new Error(`Unknown tool: ${name}`);
  const workspace = currentScope(signal);
  workspace.signal.throwIfAborted();
  return run(inputOf(name, args), workspace);
}
