/*
 * Lets the employee choose where a meeting is held: one of two services or an address of their
 * own. The choice lives in the card and goes out through `onChange`; the only state kept here is
 * whether the menu is open. A connected service is chosen when pressed, while one without an
 * account starts the sign-in from `../accounts` first. `providerName` also serves the card of
 * those who only read.
 */
import { Calendar, ChevronDown, Link, Video } from 'lucide-react';
import { useState } from 'react';
import { cn, Menu, MenuItem, MenuSeparator } from '../../../core/controls';
import { SERVICES, type Service, serviceName, useConnection } from '../../data/accounts';
import { connectPlannerGoogle, connectPlannerZoom } from '../accounts';
import type { PlannerCard } from './card';
import { CardValue } from './TimeFields';

/**
 * A platform without an entry, `zoom` among them, gets the `Video` glyph through the fallback in
 * `PlatformIcon`.
 */
const GLYPHS: Record<string, typeof Video> = { google_meet: Calendar, manual: Link };

/** The picture of a service where there is no room for its name. */
export function PlatformIcon({ platform }: { platform: string }) {
  const Glyph = GLYPHS[platform] ?? Video;
  return (
    <span className="grid size-5 shrink-0 place-items-center rounded-sm bg-slate text-slate-ink">
      <Glyph className="size-3" />
    </span>
  );
}

export const providerName = (platform: string | undefined): string => {
  // An empty text counts as no provider too. `manual` is answered here and does not reach
  // `serviceName`.
  if (!platform) return 'Add Meeting Call';
  return platform === 'manual' ? 'Custom Meeting' : serviceName(platform);
};

interface CallProviderProps {
  card: PlannerCard;
  onChange(changes: Partial<PlannerCard>): void;
}

/** Where the meeting is held. */
export function CallProvider({ card: { callProvider }, onChange }: CallProviderProps) {
  const [isOpen, setOpen] = useState(false);
  // The hook is called once for each service by hand, which keeps the order of hooks fixed. While
  // a value is still missing `connected` is undefined, and the service counts as not connected.
  const isConnected = {
    google_meet: useConnection('google_meet').value?.connected,
    zoom: useConnection('zoom').value?.connected,
  };
  // The order decides: with both accounts connected, the first press takes `google_meet`.
  const services = ['google_meet', 'zoom'] as const;
  // An address that was typed waits for whoever comes back to it.
  const choose = (platform: Service) => onChange({ callProvider: platform });

  function changeOpen(next: boolean): void {
    // Where there is an account, the first press takes it.
    const ready = callProvider ? undefined : services.find((service) => isConnected[service]);
    // With no provider and only Zoom connected, the first press sets `zoom` and the menu stays
    // closed. The next press finds a provider, so `ready` is undefined and the menu opens.
    if (next && ready) choose(ready);
    else setOpen(next);
  }
  async function connect(service: Service): Promise<void> {
    // Zoom goes onto the card as soon as its sign-in succeeds. After the Google sign-in the
    // provider on the card stays as it was.
    if (service === 'google_meet') await connectPlannerGoogle();
    else if (await connectPlannerZoom(['Failed to connect', 'Could not start Zoom authentication.']))
      choose('zoom');
  }

  return (
    <Menu
      open={isOpen}
      onOpenChange={changeOpen}
      side="top"
      align="end"
      className="w-60"
      trigger={
        <CardValue className={cn('min-w-0 shrink gap-2', !callProvider && 'text-quiet')}>
          <Video className="text-faint" />
          <span className="truncate">{providerName(callProvider)}</span>
          {callProvider && <ChevronDown className="size-3.5 text-faint" />}
        </CardValue>
      }
    >
      {services.map((service) => (
        <MenuItem
          key={service}
          icon={<PlatformIcon platform={service} />}
          chosen={callProvider === service}
          onSelect={() => (isConnected[service] ? choose(service) : connect(service))}
        >
          <span className="flex">
            <span className="flex-1">{SERVICES[service].name}</span>
            {!isConnected[service] && <span className="text-xs font-medium text-brand">Connect</span>}
          </span>
        </MenuItem>
      ))}
      <MenuSeparator />
      <MenuItem
        icon={<PlatformIcon platform="manual" />}
        chosen={callProvider === 'manual'}
        onSelect={() => onChange({ callProvider: 'manual' })}
      >
        Custom
      </MenuItem>
    </Menu>
  );
}
