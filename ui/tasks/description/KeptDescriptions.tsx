import { useEffect } from 'react';
import { useAuthContext } from '../../core/session';
import { TASK_TEXTS } from '../detail/unsaved-texts';
import { PROJECT_TEXTS } from '../projects/changes';

/** Sends the texts that were being written when the application was closed. */
export function KeptDescriptions() {
  const { id, company_id } = useAuthContext().employee ?? {};
  useEffect(() => {
    if (!id || !company_id) return;
    for (const { sendKept } of [...TASK_TEXTS, ...PROJECT_TEXTS]) sendKept();
  }, [id, company_id]);
  return null;
}
