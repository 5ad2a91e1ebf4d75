import { useEffect } from 'react';
import { useAuthContext } from '../../core/session';
import { goOnAfterRestart } from '../../core/window/go-on-after-restart';
import { taskDescriptions, taskTitles } from '../detail/unsaved-texts';
import { projectDescriptions, projectNames, projectSummaries } from '../projects/changes';

const TEXTS = [taskTitles, taskDescriptions, projectNames, projectSummaries, projectDescriptions];

/** Sends the texts that were being written when the application was closed, and leads back to them. */
export function KeptDescriptions() {
  const { id, company_id } = useAuthContext().employee ?? {};
  useEffect(() => {
    if (!id || !company_id) return undefined;
    for (const { sendKept } of TEXTS) sendKept();
    return goOnAfterRestart();
  }, [id, company_id]);
  return null;
}
