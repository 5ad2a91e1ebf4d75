import { desktop } from '../desktop';

/** A file as it lies on the machine. */
export interface SavedFile {
  name: string;
  /** Where it is; a browser tells nobody. */
  path?: string;
}

/** Windows keeps these names for devices, whatever ending they have. */
const DEVICE = /^(con|prn|aux|nul|com\d|lpt\d)(?= *(\.|$))/i;
/** Systems take 255; a browser adds an ending of its own while it downloads. */
const MOST_BYTES = 240;

/** The name as every system takes it. A slash would lead into a folder. */
function acceptedName(name: string): string {
  const allowed = name
    .replace(/[\\/:*?"<>|]/g, '_')
    .replace(/[\s.]+$/, '')
    .replace(DEVICE, '$&_');
  const bytes = new TextEncoder().encode(allowed);
  if (bytes.length <= MOST_BYTES) return allowed;
  const [ending = ''] = /\.\w{1,10}$/.exec(allowed) ?? [];
  const start = new TextDecoder().decode(bytes.slice(0, MOST_BYTES - ending.length));
  // Half a character may be left.
  return start.replace(/\uFFFD$/, '') + ending;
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
 * Saves a file where the employee chooses, in a browser where that keeps its downloads. Returns nothing when the employee
 * turned away from the choice; fails when the file could not be written.
 */
export async function saveFile(
  content: Blob,
  name: string,
  kind = { name: 'All Files', extensions: ['*'] },
): Promise<SavedFile | undefined> {
  const bridge = desktop();
  const defaultPath = acceptedName(name);
  if (!bridge) {
    download(content, defaultPath);
    return { name: defaultPath };
  }
  const choice = await bridge.invoke('dialog:showSaveDialog', { defaultPath, filters: [kind] });
  if (choice.error) throw new Error(choice.error);
  if (choice.canceled || !choice.filePath) return undefined;
  const bytes = new Uint8Array(await content.arrayBuffer());
  const answer = await bridge.invoke('fs:writeFile', choice.filePath, bytes);
  if (!answer.success) throw new Error(answer.error);
  return { name: choice.filePath.replace(/^.*[\\/]/, ''), path: choice.filePath };
}
