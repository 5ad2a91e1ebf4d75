import { fetchLinkMetadata } from '../services/link-metadata';
import { args, text } from './checks';
import { onPlainRequest } from './door';

export function setupLinkMetadataHandler(): void {
  onPlainRequest(
    'fetch:og-metadata',
    args(text),
    async ([url]) => ({ success: true, data: await fetchLinkMetadata(url) }),
    () => ({ success: false }),
  );
}
