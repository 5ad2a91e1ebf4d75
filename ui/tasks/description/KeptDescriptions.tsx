import { useEffect } from 'react';
import { useAuthContext } from '../../core/session';
import { taskDescriptions } from '../detail/unsaved-description';
import { projectDescriptions } from '../projects/changes';

/** Sends the descriptions that were being written when the application was closed. */
export function KeptDescriptions() {
  const { id, company_id } = useAuthContext().employee ?? {};
  useEffect(() => {
    if (!id || !company_id) return;
    void taskDescriptions.sendKept();
    void projectDescriptions.sendKept();
  }, [id, company_id]);
  return null;
}
