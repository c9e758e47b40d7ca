/** Messages between a conversation's detail panel and its page. */
import { createKeyedListeners, createListeners } from '@/utils/listeners';
import type { DetailsParams } from './detailRoutes';

export type DetailsEvent = {
  /**
   * "navigate" means that the user has moved within the panel, so that the app must not navigate there for them any
   * more.
   */
  kind: 'opened' | 'closed' | 'navigate';
  sessionId: string;
};

const listeners = createListeners<[DetailsEvent]>('details event');

/** Returns the function that removes the listener. */
export const onDetailsEvent = listeners.subscribe;

export const emitDetailsEvent = listeners.emit;

const requests = createKeyedListeners<string, [DetailsParams]>('details request');

/** Shows something else in the open panel of a conversation: pushing a second panel would cover the first. */
export const showInOpenDetails = requests.emit;

/** Returns the function that removes the listener. */
export const onDetailsRequest = requests.subscribe;
