/** A key that does the same as the control on which it stands. */
export function KeyCap({ children }: { children: string }) {
  return (
    <kbd
      title={`Shortcut: press ${children}`}
      className="inline-grid h-4.5 min-w-4.5 shrink-0 place-items-center rounded-sm border border-edge px-1 font-sans text-2xs text-faint"
    >
      {children}
    </kbd>
  );
}
