/** Written by the build from the packages that it takes emoji from. */

declare module 'generated:emoji-names' {
  /** A line for each emoji: the character, its name and, after a bar, further words. An empty line parts groups. */
  const names: string;
  export default names;
}

declare module 'generated:emoji-pattern' {
  /** Matches an emoji that has a picture. */
  const pattern: RegExp;
  export default pattern;
}
