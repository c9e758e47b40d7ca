import { useStorage } from '../store/storage';
import { selectGroupUnread, threadIsUnread } from './unreadMarks';

export function useSessionUnread(sessionId: string | null | undefined): boolean {
  return useStorage(({ sessions }) => threadIsUnread(sessions.get(sessionId ?? '')));
}

/** Renders the caller again only when the mark of the whole group changes. */
export function useGroupUnread(key: string): boolean {
  return useStorage((state) => selectGroupUnread(state, key));
}
