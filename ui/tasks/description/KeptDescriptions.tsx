import { useEffect } from 'react';
import { useAuthContext } from '../../core/session';
import { goOnAfterRestart } from '../../core/window/go-on-after-restart';
import { TASK_TEXTS } from '../detail/unsaved-texts';
import { PROJECT_TEXTS } from '../projects/changes';

/** Sends the texts that were being written when the application was closed, and leads back to them. */
export function KeptDescriptions() {
  const { id, company_id } = useAuthContext().employee ?? {};
  useEffect(() => {
    if (!id || !company_id) return undefined;
    for (const { sendKept } of [...TASK_TEXTS, ...PROJECT_TEXTS]) sendKept();
    return goOnAfterRestart();
  }, [id, company_id]);
  return null;
}
