/** Passes a request to reply from a message's menu to the composer of its session. */
import { create } from 'zustand';
import type { ReplySource } from '@/sync/transcript/items/replyText';

type MessageReplyStore = {
  /** The latest request of each session, by its id. */
  pending: ReadonlyMap<string, ReplySource>;
  request: (sessionId: string, source: ReplySource) => void;
  consume: (sessionId: string) => void;
};

export const useMessageReplyStore = create<MessageReplyStore>()((set, get) => ({
  pending: new Map(),
  request: (sessionId, source) => set({ pending: new Map(get().pending).set(sessionId, source) }),
  consume: (sessionId) => {
    const pending = new Map(get().pending);
    if (pending.delete(sessionId)) set({ pending });
  },
}));
