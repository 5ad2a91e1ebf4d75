import { useEffect } from 'react';
import { useAuthContext } from '../../core/session';
import { taskDescriptions, taskTitles } from '../detail/unsaved-texts';
import { projectDescriptions, projectNames, projectSummaries } from '../projects/changes';

const TEXTS = [taskTitles, taskDescriptions, projectNames, projectSummaries, projectDescriptions];

/** Sends the texts that were being written when the application was closed. */
export function KeptDescriptions() {
  const { id, company_id } = useAuthContext().employee ?? {};
  useEffect(() => {
    if (!id || !company_id) return;
    for (const { sendKept } of TEXTS) sendKept();
  }, [id, company_id]);
  return null;
}
