const UTF_8 = 'utf-8';
/** By the first bytes of a file that says what it is. */
const MARKED: Record<string, string> = { '255,254': 'utf-16le', '254,255': 'utf-16be' };

/** The text of a file. What is no UTF-8 is read as older programs on Windows write it. */
export async function textOfFile(file: Blob): Promise<string> {
  const bytes = new Uint8Array(await file.arrayBuffer());
  const encoding = MARKED[bytes.subarray(0, 2).join()] ?? UTF_8;
  try {
    return new TextDecoder(encoding, { fatal: encoding === UTF_8 }).decode(bytes);
  } catch {
    return new TextDecoder('windows-1252').decode(bytes);
  }
}
