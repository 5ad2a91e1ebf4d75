import { appendFileSync, existsSync, renameSync, statSync } from 'node:fs';

export interface UpdateLog {
  info(message: unknown): void;
  warn(message: unknown): void;
  error(message: unknown): void;
}

const SIZE_LIMIT = 1_000_000;

/** Logs to the console and to a file. Writes synchronously, because the last lines come while the application ends. */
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
