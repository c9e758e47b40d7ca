import { rememberEach } from '@/utils/remember';
import { isSessionActive } from '../session/sessionPresentation';
import type { Session, StorageState } from './types';

/** A header or a session. */
export type SessionListItem = 'online' | 'offline' | Session;

/** Active sessions below one header and inactive ones below another, each with the newest first. */
export const deriveSessionListItems = rememberEach(
  (sessions: StorageState['sessions']): readonly SessionListItem[] => {
    const newestFirst = [...sessions.values()].sort((a, b) => b.createdAt - a.createdAt);
    const online = newestFirst.filter((session) => isSessionActive(session));
    const offline = newestFirst.filter((session) => !isSessionActive(session));
    return [
      ...(online.length > 0 ? ['online' as const, ...online] : []),
      ...(offline.length > 0 ? ['offline' as const, ...offline] : []),
    ];
  },
);
