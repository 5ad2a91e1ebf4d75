import { desktop } from './desktop';

/** A file as it lies on the machine. */
export interface SavedFile {
  name: string;
  /** Where it is; a browser tells nobody. */
  path?: string;
}

function download(content: Blob, name: string): void {
  const url = URL.createObjectURL(content);
  const link = document.createElement('a');
  link.href = url;
  link.download = name;
  document.body.append(link);
  link.click();
  link.remove();
  URL.revokeObjectURL(url);
}

/**
 * Saves a file where the employee chooses, in a browser where that keeps its downloads. Answers nothing when the employee
 * turned away from the choice; fails when the file could not be written.
 */
export async function saveFile(
  content: Blob,
  name: string,
  kind = { name: 'All Files', extensions: ['*'] },
): Promise<SavedFile | undefined> {
  const bridge = desktop();
  if (!bridge) {
    download(content, name);
    return { name };
  }
  const choice = await bridge.invoke('dialog:showSaveDialog', {
    // A name that holds a slash would lead into a folder.
    defaultPath: name.replace(/[\\/:*?"<>|]/g, '_'),
    filters: [kind],
  });
  if (choice.error) throw new Error(choice.error);
  if (choice.canceled || !choice.filePath) return undefined;
  const bytes = new Uint8Array(await content.arrayBuffer());
  const answer = await bridge.invoke('fs:writeFile', choice.filePath, bytes);
  if (!answer.success) throw new Error(answer.error);
  return { name: choice.filePath.replace(/^.*[\\/]/, ''), path: choice.filePath };
}
