import { useStorage } from '../store/storage';
import { threadIsUnread } from './unreadMarks';

export function useSessionUnread(sessionId: string | null | undefined): boolean {
  return useStorage(({ sessions }) => threadIsUnread(sessions.get(sessionId ?? '')));
}
