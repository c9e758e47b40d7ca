/** Notices that the background work of a conversation has changed, shared by all who show it. */
import { apiSocket } from '@/sync/apiSocket';
import { subscribeAppEvent } from '@/sync/machines/appEvents';
import { asJsonObject } from '@/utils/json';
import { createListeners } from '@/utils/listeners';

/** Null for work of which the machine doesn't say to whom it belongs. */
export type BackgroundWorkNotice = { sessionId: string | null };

const listeners = createListeners<[BackgroundWorkNotice]>('background work');
let stopHearing = () => {};

export function onBackgroundWorkNotice(listener: (notice: BackgroundWorkNotice) => void): () => void {
  if (listeners.size() === 0) stopHearing = hear();
  const unsubscribe = listeners.subscribe(listener);
  return () => {
    unsubscribe();
    if (listeners.size() === 0) stopHearing();
  };
}

/** The socket keeps one handler for each message, so it is set once for all listeners. */
function hear(): () => void {
  const tell = (payload: unknown) => {
    const { sessionId, session_id } = asJsonObject(payload);
    listeners.emit({ sessionId: [sessionId, session_id].find((id) => typeof id === 'string') ?? null });
  };
  const endMessages = apiSocket.onMessage('background-task-update', tell);
  const endEvents = subscribeAppEvent('norvo:subagents-updated', tell);
  return () => {
    endMessages();
    endEvents();
  };
}
