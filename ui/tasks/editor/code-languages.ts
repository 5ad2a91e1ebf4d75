/** The languages of code in descriptions, by their ids. */
export const codeLanguages: readonly (readonly [id: string, label: string])[] = [
  ['bash', 'Bash'],
  ['c', 'C'],
  ['csharp', 'C#'],
  ['cpp', 'C++'],
  ['css', 'CSS'],
  ['dart', 'Dart'],
  ['diff', 'Diff'],
  ['dockerfile', 'Dockerfile'],
  ['elixir', 'Elixir'],
  ['go', 'Golang'],
  ['graphql', 'GraphQL'],
  ['html', 'HTML'],
  ['java', 'Java'],
  ['javascript', 'JavaScript'],
  ['json', 'JSON'],
  ['kotlin', 'Kotlin'],
  ['markdown', 'Markdown'],
  ['php', 'PHP'],
  ['text', 'Plain text'],
  ['python', 'Python'],
  ['ruby', 'Ruby'],
  ['rust', 'Rust'],
  ['sql', 'SQL'],
  ['swift', 'Swift'],
  ['toml', 'TOML'],
  ['typescript', 'TypeScript'],
  ['yaml', 'YAML'],
];

/** A language without a row is called by its id. */
export const codeLanguageLabel = (id: string | null | undefined): string =>
  codeLanguages.find(([known]) => known === id)?.[1] ?? id?.toUpperCase() ?? '';

function isJson(code: string): boolean {
  if (!/^[[{]/.test(code)) return false;
  try {
    JSON.parse(code);
    return true;
  } catch {
    return false;
  }
}

/** The first that fits is it. */
const SIGNS: readonly [id: string, fits: (code: string) => boolean][] = [
  ['json', isJson],
  ['html', (code) => /^<(?:!doctype|html|div|span|[a-z]+[\s>])/i.test(code)],
  ['bash', (code) => /^(?:#!\/|\$ |npm |yarn |git |cd |curl )/m.test(code)],
  ['python', (code) => /^\s*(?:def |from \w+ import|class \w+:|import \w+$)/m.test(code)],
  ['sql', (code) => /\b(?:select|insert|update|delete)\b[\s\S]+\b(?:from|into|set)\b/i.test(code)],
  ['typescript', (code) => /\b(?:interface|type)\s+\w+\s*[={]|:\s*(?:string|number|boolean)\b/.test(code)],
  ['javascript', (code) => /\b(?:const|let|function)|\bconsole\.|\w=>/.test(code)],
  ['toml', (code) => /^\s*[\w.-]+ *= *\S/m.test(code) && /^\[[\w.]+\]$/m.test(code)],
  ['yaml', (code) => /^\s*[\w-]+:\s\S/m.test(code) && !/[{;]/.test(code)],
  ['diff', (code) => /^[-+@]{1,3}\s/m.test(code) && /^@@/m.test(code)],
];

/** The language that a code looks like. It is shown, and never kept. */
export function detectCodeLanguage(text: string): string | undefined {
  const code = text.trim();
  return code ? SIGNS.find(([, fits]) => fits(code))?.[0] : undefined;
}
