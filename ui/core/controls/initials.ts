/** One or two letters for a name without a picture, from its first and its last word. */
export function getInitials(name: string | null | undefined): string {
  const words = name?.trim().split(/\s+/).filter(Boolean) ?? [];
  const lettered = words.map((word) => word.replace(/^[^a-z]+/i, '')).filter(Boolean);
  const [first, ...others] = lettered.length > 0 ? lettered : words;
  if (!first) return '?';
  const last = others.at(-1);
  return (last ? first.charAt(0) + last.charAt(0) : first.slice(0, 2)).toUpperCase();
}

const GROUNDS = [
  'bg-slate text-slate-ink',
  'bg-sky text-sky-ink',
  'bg-rose text-rose-ink',
  'bg-sage text-sage-ink',
  'bg-clay text-clay-ink',
  'bg-moss text-moss-ink',
  'bg-sand text-sand-ink',
  'bg-lake text-lake-ink',
];

/** The classes of the ground behind a person's initials: the same for the same name, wherever it stands. */
export function initialsGround(name: string | null | undefined): string {
  let hash = 0;
  for (const letter of name ?? '') hash = (hash * 17 + letter.charCodeAt(0)) % 1009;
  return GROUNDS[hash % GROUNDS.length] as string;
}
