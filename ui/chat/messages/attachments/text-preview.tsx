import type { ReactNode } from 'react';
import { joinPieces } from '../../../core/text/pieces';

/** Bold words and code. */
function renderWords(line: string): ReactNode {
  const bold = /^(.*?)\*\*(.+?)\*\*(.*)$/.exec(line);
  const [, before, words, after = ''] = bold ?? /^(.*?)`(.+?)`(.*)$/.exec(line) ?? [];
  if (!words) return line;
  return (
    <>
      {before}
      {bold ? (
        <strong className="font-semibold">{words}</strong>
      ) : (
        <code className="rounded-sm bg-ground px-1 py-0.5 font-mono text-[0.85em]">{words}</code>
      )}
      {renderWords(after)}
    </>
  );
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
