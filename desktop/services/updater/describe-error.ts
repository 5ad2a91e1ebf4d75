/** The feed answered, but not with a release: a network that asks for a sign-in sends its own page. */
const NO_RELEASE = /^ERR_UPDATER_(INVALID_(VERSION|UPDATE_INFO)|NO_(FILES_PROVIDED|CHECKSUM))$/;

/** What a page shows of a failure. The updater's own messages hold requests, headers and stacks; they are in the log. */
export function describeError({ message, code = '' }: Error & { code?: string }): string {
  if (/^HTTP_ERROR|_FILE_NOT_FOUND$/.test(code) || NO_RELEASE.test(code))
    return 'The update server has a problem';
  if (code === 'ERR_CHECKSUM_MISMATCH') return 'The update arrived damaged';
  if (/^net::|^E(CONN|HOST|NET|AI_)/.test(code || message)) return 'The update server cannot be reached';
  return message.split('\n', 1).join();
}
