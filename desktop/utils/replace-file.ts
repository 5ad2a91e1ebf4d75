import { renameSync, writeFileSync } from 'node:fs';

/** Replaces a file whole, so that a crash leaves the old one or the new one; only its owner may read it. */
export function replaceOwnFile(path: string, content: string): void {
  const draft = `${path}.new`;
  writeFileSync(draft, content, { mode: 0o600 });
  renameSync(draft, path);
}
