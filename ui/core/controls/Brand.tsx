import { cn } from './cn';

/** The name as a drawing; give it a height. */
export function Wordmark({ className }: { className?: string }) {
  return (
    <svg
      className={cn('shrink-0 text-ink', className)}
      viewBox="0 -.2 66.45 20.4"
      fill="currentColor"
      role="img"
      aria-label="Rivive"
    >
      <path
        fillRule="evenodd"
        d="M0 0H7.45a5.65 5.65 0 0 1 1.45 11.11L14.1 20h-3.63L6.25 11.3H3.1V20H0zM3.1 2.91V8.39H7.45a2.74 2.74 0 0 0 0 -5.47zM15.7 5.9h3.1V20h-3.1zM15.23 2.02a2.02 2.02 0 1 1 4.04 0a2.02 2.02 0 1 1 -4.04 0zM20 5.9h3.38L26.5 15.9L29.62 5.9h3.38L28.08 20h-3.16zM34.2 5.9h3.1V20h-3.1zM33.73 2.02a2.02 2.02 0 1 1 4.04 0a2.02 2.02 0 1 1 -4.04 0zM38.5 5.9h3.38L45 15.9L48.12 5.9h3.38L46.58 20h-3.16zM66.27 14.55H55.27A4.24 4.24 0 0 0 62.55 15.55L64.93 17.4A7.25 7.25 0 1 1 66.27 14.55zM63.35 12.05A4.24 4.24 0 0 0 55.05 12.05z"
      />
    </svg>
  );
}

/** The sign alone, in the colour of the text around it; decoration beside a name. */
export function Mark({ className }: { className?: string }) {
  return (
    <svg className={cn('shrink-0', className)} viewBox="0 0 16 16" fill="currentColor" aria-hidden="true">
      <path d="M2 1h4v14H2zM7 1h3.5a3.5 3.5 0 0 1 0 7H7zM7 9h.5a6 6 0 0 1 6 6H7z" />
    </svg>
  );
}
