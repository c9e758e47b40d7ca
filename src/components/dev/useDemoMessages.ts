import { useEffect } from 'react';
import { storage } from '@/sync/store/storage';
import type { DisplayMessage } from '@/sync/transcript/reducer/reducerTypes';
import { withEntry, withoutEntry } from '@/utils/mapEntries';
import { makeFixtureMessagesRecord } from './fixtures/seededConversation';

const SESSION_ID = 'demo-messages-session';

/** Keeps the messages in the store while the caller is mounted, newest first. Returns the id of their conversation. */
export function useDemoMessages(messages: readonly DisplayMessage[]): string {
  useEffect(() => {
    const newestFirst = [...messages].sort((a, b) => b.createdAt - a.createdAt);
    const record = {
      ...makeFixtureMessagesRecord(newestFirst),
      chatItems: newestFirst,
      turnFinalAgentTextIds: new Set<string>(),
      deliveredRowCount: 0,
    };
    storage.setState(({ sessionMessages }) => ({
      sessionMessages: withEntry(sessionMessages, SESSION_ID, record),
    }));
    return () =>
      storage.setState(({ sessionMessages }) => ({
        sessionMessages: withoutEntry(sessionMessages, SESSION_ID),
      }));
  }, [messages]);
  return SESSION_ID;
}
