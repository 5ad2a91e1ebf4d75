import { useNamesakeHint } from './employees';

/** Where there is no room for all of an address, its end goes: before the "@" stands what tells namesakes apart. */
function Hint({ text }: { text: string }) {
  const [person = '', ...company] = text.split(/(?=@)/);
  return (
    <span title={text} className="flex min-w-1/2 shrink-[9999] text-xs font-normal text-faint">
      <span className="max-w-full shrink-0 truncate">{person}</span>
      <span className="truncate">{company}</span>
    </span>
  );
}

/** The name of somebody in a list of people. Who shares it with a colleague has their address beside it. */
export function PersonName({ id, name }: { id: number; name: string }) {
  const hint = useNamesakeHint(id, name);
  return (
    <span className="flex min-w-0 flex-1 items-baseline gap-2">
      <span title={name} className="truncate">
        {name}
      </span>
      {hint && <Hint text={hint} />}
    </span>
  );
}
