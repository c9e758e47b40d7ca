/**
 * Events from the engine to the features that keep data of their own. Where window events exist, each one is also dispatched
 * there, for code that only listens to the window.
 */

import { errorText } from '@/utils/errorText';
import { asJsonObject } from '@/utils/json';
import { createKeyedListeners } from '@/utils/listeners';
import { frontendLog } from '@/utils/tauri';

export type AppEventName =
  | 'norvo:card-updated'
  | 'norvo:user-question-updated'
  | 'norvo:secret-prompt-updated'
  | 'norvo:work-item-updated'
  | 'norvo:device-tool-request'
  | 'norvo:wobba-updated'
  | 'norvo:scheduled-tasks-updated'
  | 'norvo:llm-profiles-updated'
  | 'norvo:subagents-updated'
  | 'norvo:session-deleted';

type Handler = (detail: unknown) => void;

/** Actions that don't change the open cards. */
const NON_INVALIDATING_ACTIONS: ReadonlySet<unknown> = new Set(['created', 'held']);

const handlers = createKeyedListeners<AppEventName, [detail: unknown]>('app event', { mergesSame: true });

export function publishAppEvent(name: AppEventName, detail: unknown): void {
  handlers.emit(name, detail);
  dispatchWindowEvent(name, detail);
}

export function subscribeAppEvent(name: AppEventName, handler: Handler): () => void {
  return handlers.subscribe(name, handler);
}

/** Calls back for each secret prompt and user question that may have changed the open cards. */
export function subscribeCardInvalidatingHints(callback: () => void): () => void {
  const handle = (detail: unknown) => {
    if (!NON_INVALIDATING_ACTIONS.has(asJsonObject(detail).action)) callback();
  };
  const ends = [
    subscribeAppEvent('norvo:secret-prompt-updated', handle),
    subscribeAppEvent('norvo:user-question-updated', handle),
  ];
  return () => {
    for (const end of ends) end();
  };
}

/** Phones have no window events: there it does nothing. */
function dispatchWindowEvent(name: AppEventName, detail: unknown): void {
  if (typeof window === 'undefined' || typeof window.dispatchEvent !== 'function') return;
  if (typeof CustomEvent !== 'function') return;
  try {
    window.dispatchEvent(new CustomEvent(name, { detail }));
  } catch (error) {
    frontendLog(`Failed to dispatch ${name}: ${errorText(error)}`, 'warn');
  }
}
