/** What a name or an address calls a file, without the time that an upload puts in front of it. */
export function displayFileName(name: string | undefined, address = ''): string {
  const given = name || (address.split('?')[0] ?? '').split('/').at(-1) || '';
  let readable = given;
  try {
    readable = decodeURIComponent(given);
  } catch {
    // A name may hold a "%" of its own.
  }
  return readable.replace(/^\d{10,}_/, '');
}
