import { useNamesakeHint } from './employees';

/** The name of somebody to choose. Who shares it with a colleague has their address beside it. */
export function PersonName({ id, name }: { id: number; name: string }) {
  const hint = useNamesakeHint(id, name);
  return (
    <span className="flex min-w-0 flex-1 items-baseline gap-2">
      <span className="truncate">{name}</span>
      {hint && (
        <span className="min-w-2/5 shrink-[9999] truncate text-xs font-normal text-faint">{hint}</span>
      )}
    </span>
  );
}
