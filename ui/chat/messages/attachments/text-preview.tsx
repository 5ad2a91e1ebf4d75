import type { ReactNode } from 'react';
import { joinPieces } from '../../../core/text/pieces';

/** So many characters of a file are shown at first, and when somebody asks for more. Some files are one long line. */
const FIRST_CHARACTERS = 5_000;
const MOST_CHARACTERS = 100_000;

export function countLines(text: string): number {
  let count = 1;
  for (let at = text.indexOf('\n'); at >= 0; at = text.indexOf('\n', at + 1)) count += 1;
  return count;
}

/** The beginning of a text: so many lines, or all that a page can show. */
export function beginningOf(text: string, lines?: number): string {
  if (lines === undefined) return text.slice(0, MOST_CHARACTERS);
  const start = text.slice(0, FIRST_CHARACTERS);
  return start.split('\n', lines).join('\n');
}

/** Bold words, and code behind the last of them. */
function renderWords(line: string): ReactNode {
  const pieces: ReactNode[] = [];
  let end = 0;
  const take = (pattern: RegExp, draw: (words: string) => ReactNode) => {
    const start = end;
    for (const { 0: whole, 1: words = '', index } of line.slice(start).matchAll(pattern)) {
      pieces.push(line.slice(end, start + index), draw(words));
      end = start + index + whole.length;
    }
  };
  take(/\*\*(.+?)\*\*/g, (words) => <strong className="font-semibold">{words}</strong>);
  take(/`(.+?)`/g, (words) => (
    <code className="rounded-sm bg-ground px-1 py-0.5 font-mono text-[0.85em]">{words}</code>
  ));
  return joinPieces([...pieces, line.slice(end)]);
}

const HEADINGS = ['text-md', 'pt-1.5 text-base', 'pt-1.5 text-sm'];

/** A line of a Markdown file by itself: enough to see what the file is. */
function renderLine(line: string): ReactNode {
  const [, marks, heading = ''] = /^(#{1,3}) (.*)$/.exec(line) ?? [];
  if (marks) return <p className={`font-semibold ${HEADINGS[marks.length - 1]}`}>{renderWords(heading)}</p>;
  const [, indent = '', entry] = /^(\s*)[-*]\s(.+)$/.exec(line) ?? [];
  if (entry) return <p style={{ paddingLeft: indent.length * 6 }}>• {renderWords(entry)}</p>;
  if (/^\s*(---|___)\s*$/.test(line)) return <hr className="my-2 border-line" />;
  if (line.startsWith('```')) return null;
  return line.trim() ? <p>{renderWords(line)}</p> : <div className="h-1.5" />;
}

function indentJson(text: string): string {
  try {
    return JSON.stringify(JSON.parse(text), null, 2);
  } catch {
    return text;
  }
}

/** The text of a file as its type has it. */
export function renderTextFile(text: string, type: string): ReactNode {
  if (/^(md|markdown)$/i.test(type)) return joinPieces(text.split('\n').map(renderLine));
  const isJson = type.toLowerCase() === 'json';
  return <pre className="font-mono text-xs whitespace-pre-wrap">{isJson ? indentJson(text) : text}</pre>;
}
