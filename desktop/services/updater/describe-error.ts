/** What a page shows of a failure. The updater's own messages hold requests, headers and stacks; they are in the log. */
export function describeError({ message, code = '' }: Error & { code?: string }): string {
  if (/^HTTP_ERROR|_FILE_NOT_FOUND$/.test(code)) return 'The update server has a problem';
  if (code === 'ERR_CHECKSUM_MISMATCH') return 'The update arrived damaged';
  if (/^net::|^E(CONN|HOST|NET|AI_)/.test(code || message)) return 'The update server cannot be reached';
  return message.split('\n', 1).join();
}
