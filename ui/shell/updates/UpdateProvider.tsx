import { Download } from 'lucide-react';
import { useEffect, useEffectEvent, useReducer, useState } from 'react';
import { OfferCard } from '../../core/controls';
import { desktop } from '../../core/desktop';
import { listen } from '../../core/events';
import { toast } from '../../core/toast';
import { onUpdateReport } from '../../core/updates/events';
import { takeCheckRequest } from './check-request';
import { InstallingUpdateOverlay } from './InstallingUpdateOverlay';
import { UpdateDialog } from './UpdateDialog';
import { NO_UPDATES, reduceUpdates } from './updates';
import { type Decision, wordsOf } from './words';

const REQUESTS = { check: 'checkForUpdates', download: 'downloadUpdate', install: 'installUpdate' } as const;

/** It must not lie on anybody's work: the next check brings it back, and the profile menu at any time. */
const OFFERED_MS = 60_000;

/** The check that is running already reports as well. */
const IN_PROGRESS = 'Check already in progress';

async function tellIfJustUpdated(): Promise<void> {
  // The desktop process tells it to the first who asks.
  const { justUpdated, currentVersion } = (await desktop()?.updater.getJustUpdated()) ?? {};
  if (justUpdated) toast.success('Rivive was updated', `You now have version ${currentVersion}.`);
}

/** Leads the employee from the news of a version to the restart into it, without keeping anyone from work. */
export function UpdateProvider() {
  const [{ stage, isNews }, take] = useReducer(reduceUpdates, NO_UPDATES);
  const [isOpen, setOpen] = useState(false);

  async function decide(decision: Decision): Promise<void> {
    take({ type: decision });
    if (decision !== 'install') setOpen(true);
    const answer = await desktop()?.updater[REQUESTS[decision]]();
    if (answer?.success === false && answer.error !== IN_PROGRESS)
      take({ type: 'update-error', payload: { message: answer.error } });
  }
  const check = useEffectEvent(() => {
    if (takeCheckRequest()) void decide('check');
  });

  useEffect(() => {
    void tellIfJustUpdated();
    const ends = [onUpdateReport(take), listen('updates:check', () => check())];
    check();
    return () => {
      for (const end of ends) end();
    };
  }, []);

  const postpone = () => {
    setOpen(false);
    take({ type: 'postpone' });
  };

  if (stage.name === 'installing') return <InstallingUpdateOverlay version={stage.release.version} />;
  if (isOpen) return <UpdateDialog stage={stage} onClose={postpone} onDecide={decide} />;
  const { title, text, action } = wordsOf(stage);
  if (!isNews || !text || !action) return null;
  return (
    <OfferCard
      icon={<Download />}
      title={title}
      text={text}
      action={action.name}
      onAccept={() => decide(action.does)}
      onDecline={postpone}
      duration={OFFERED_MS}
    />
  );
}
