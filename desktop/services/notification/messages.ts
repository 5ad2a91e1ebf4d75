/** The messages between the notification manager and its thread. */

export type ToManager = { type: 'READY' | 'PROCESS_QUEUE'; timestamp: number };

export type ToWorker = { type: 'QUEUE_SIZE'; size: number } | { type: 'QUEUE_CLEARED' | 'SHUTDOWN' };
