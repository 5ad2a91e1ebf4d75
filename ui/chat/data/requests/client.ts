import { createApiClient } from '../../../core/request';

/**
 * Carries every request of the chats. The employee is told of a failure once, by the request's own notice; those without
 * one are the caller's to tell of.
 */
export const chatClient = createApiClient('ChatService', () => ({
  _noToast: true,
  accepts: (body) => (body as { status?: unknown } | undefined)?.status !== false,
}));
