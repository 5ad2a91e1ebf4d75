import { cn } from '../controls';
import { useNamesakeHint } from './employees';

/**
 * The name of somebody in a list of people. Who shares it with a colleague has their address beside it. Where there is no
 * room for all of it, its end goes first and then that of the name: before the "@" stands what tells namesakes apart.
 */
export function PersonName({ id, name }: { id: number; name: string }) {
  const hint = useNamesakeHint(id, name);
  const [person = '', ...company] = hint?.split(/(?=@)/) ?? [];
  const address = 'truncate text-xs font-normal text-faint';
  return (
    <span className="flex min-w-0 flex-1 items-baseline">
      <span title={name} className={cn('truncate', hint && 'min-w-12 shrink-[1e4]')}>
        {name}
      </span>
      {hint && (
        <>
          <span title={hint} className={cn(address, 'ml-2')}>
            {person}
          </span>
          <span title={hint} className={cn(address, 'shrink-[1e9]')}>
            {company}
          </span>
        </>
      )}
    </span>
  );
}
