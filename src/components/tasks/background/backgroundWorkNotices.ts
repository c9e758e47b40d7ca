/** Notices about changes in the background work of conversations, shared by all views that show it. */
import { apiSocket } from '@/sync/apiSocket';
import { subscribeAppEvent } from '@/sync/machines/appEvents';
import { asJsonObject } from '@/utils/json';
import { createListeners } from '@/utils/listeners';

/** Null if the machine doesn't say which conversation the work belongs to. */
export type BackgroundWorkNotice = { sessionId: string | null };

const listeners = createListeners<[BackgroundWorkNotice]>('background work');
let stopListening = () => {};

export function onBackgroundWorkNotice(listener: (notice: BackgroundWorkNotice) => void): () => void {
  if (listeners.size() === 0) stopListening = listen();
  const unsubscribe = listeners.subscribe(listener);
  return () => {
    unsubscribe();
    if (listeners.size() === 0) stopListening();
  };
}

/** The socket has only one handler for each message, so it is registered once for all listeners. */
function listen(): () => void {
  const notify = (payload: unknown) => {
    const { sessionId, session_id } = asJsonObject(payload);
    listeners.emit({ sessionId: [sessionId, session_id].find((id) => typeof id === 'string') ?? null });
  };
  const endMessages = apiSocket.onMessage('background-task-update', notify);
  const endEvents = subscribeAppEvent('norvo:subagents-updated', notify);
  return () => {
    endMessages();
    endEvents();
  };
}
