import { workspaceStore } from '../../core/data/workspace';
import { toast } from '../../core/toast';
import { transcribePdfForKnowledge } from '../core/run/transcribe';
import { currentScope } from '../core/scope';
import { addKnowledgeFile } from '../knowledge';

/** How many files are still to be read. That goes on while the employee looks at something else. */
export const filesToRead = workspaceStore(() => 0);

/** Tells which of several files it was. */
const problemWith = ({ name }: File, { message }: Error): string =>
  message.includes(name) ? message : `${name}: ${message}`;

/** Adds files to the company's knowledge one after the other, and tells of each how it went. */
export async function addFiles(files: readonly File[]): Promise<void> {
  const { signal } = currentScope();
  const problems: string[] = [];
  for (const [n, file] of files.entries()) {
    filesToRead.setState(files.length - n, true);
    try {
      await addKnowledgeFile(file, transcribePdfForKnowledge);
      toast.success('Added', `${file.name} is now in Rivive's company knowledge.`);
    } catch (error) {
      // The rest was meant for the company that the employee has left.
      if (signal.aborted) return;
      problems.push(problemWith(file, error as Error));
    }
  }
  filesToRead.setState(0, true);
  // Last, else they would be covered by what went well.
  for (const problem of problems) toast.error("Couldn't add document", problem);
}
