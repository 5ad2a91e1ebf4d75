/*
 * Answers a page's request for a link's metadata; a failed fetch becomes success: false, without
 * the reason.
 */
import { args, text } from '../pages/checks';
import { onPlainRequest } from '../pages/ipc';
import { fetchLinkMetadata } from '../services/link-metadata';

export function setupLinkMetadataHandler(): void {
  onPlainRequest(
    'fetch:og-metadata',
    args(text),
    async ([url]) => ({ success: true, data: await fetchLinkMetadata(url) }),
    () => ({ success: false }),
  );
}
