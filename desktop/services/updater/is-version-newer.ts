/** Whether the first version is newer than the second. A release is newer than its own pre-releases. */
export function isVersionNewer(first: string, second: string): boolean {
  const [a, b] = [parse(first), parse(second)];
  return (compareNumbers(a.release, b.release) || comparePreReleases(a.preRelease, b.preRelease)) > 0;
}

/** `1.7.0-beta.1+build` is the pre-release `beta.1` of 1.7.0. */
function parse(version: string) {
  const [release = '', ...rest] = version.replace(/\+.*/, '').split('-');
  return { release: release.split('.').map((part) => Number(part) || 0), preRelease: rest.join('-') };
}

function compareNumbers(a: number[], b: number[]): number {
  const at = [...(a.length > b.length ? a : b).keys()].find((n) => (a[n] ?? 0) !== (b[n] ?? 0));
  return at === undefined ? 0 : (a[at] ?? 0) - (b[at] ?? 0);
}

function comparePreReleases(a: string, b: string): number {
  if (!a || !b) return Number(!a) - Number(!b);
  return a.localeCompare(b, 'en', { numeric: true });
}
