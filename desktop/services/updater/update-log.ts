import { appendFileSync, existsSync, renameSync, statSync } from 'node:fs';

export interface UpdateLog {
  info(message: unknown): void;
  warn(message: unknown): void;
  error(message: unknown): void;
}

const SIZE_LIMIT = 1_000_000;

/**
 * Tells the console and a file, which is what is left to look into after an update went wrong. The last lines come while
 * the application ends, so each is written before it goes on.
 */
export function openUpdateLog(file: string): UpdateLog {
  const write = (level: keyof UpdateLog) => (message: unknown) => {
    console[level]('[UPDATE]', message);
    try {
      if (existsSync(file) && statSync(file).size > SIZE_LIMIT) renameSync(file, `${file}.old`);
      appendFileSync(file, `${new Date().toISOString()} ${level} ${message}\n`);
    } catch (error) {
      console.warn('The update log cannot be written:', error);
    }
  };
  return { info: write('info'), warn: write('warn'), error: write('error') };
}
