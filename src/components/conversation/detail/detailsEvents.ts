/** How a conversation's detail panel tells the conversation's page what happens to it. */
import { createKeyedListeners, createListeners } from '@/utils/listeners';
import type { DetailsParams } from './detailRoutes';

export type DetailsEvent = {
  /** "navigate": the user moved inside the panel, so that nothing should move it for them any more. */
  kind: 'opened' | 'closed' | 'navigate';
  sessionId: string;
};

const listeners = createListeners<[DetailsEvent]>('details event');

/** Returns the function that removes the listener. */
export const onDetailsEvent = listeners.subscribe;

export const emitDetailsEvent = listeners.emit;

const requests = createKeyedListeners<string, [DetailsParams]>('details request');

/** Has the open panel of a conversation show something else: a second one would lie over it. */
export const showInOpenDetails = requests.emit;

/** Returns the function that removes the listener. */
export const onDetailsRequest = requests.subscribe;
