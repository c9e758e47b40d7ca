/** A conversation without an agent. It is in the store while the caller is mounted, and replies automatically. */
import { useEffect, useRef } from 'react';
import { storage } from '@/sync/store/storage';
import { seedFixtureConversation } from '../fixtures/seededConversation';
import { isChatListE2EFixture, makeChatListE2EMessages } from './chatListE2EFixture';
import {
  DEMO_SESSION_ID,
  makeAgentMessage,
  makeToolCallMessage,
  makeUserMessage,
  pushMessages,
  resetDemoIds,
} from './demoMessages';
import { type DemoResponse, getDemoResponse, resetDemoResponses } from './demoResponses';

const REPLY_MS = 1000;
const TOOL_REPLY_MS = 1500;

export function useDemoSession() {
  const pendingReply = useRef<ReturnType<typeof setTimeout>>(undefined);

  useEffect(() => {
    resetDemoResponses();
    resetDemoIds();
    const unseed = seedFixtureConversation(
      {
        id: DEMO_SESSION_ID,
        metadata: { flavor: 'claude', host: 'Demo', path: '/demo', homeDir: '/demo' },
      },
      isChatListE2EFixture() ? makeChatListE2EMessages() : [],
    );
    return () => {
      clearTimeout(pendingReply.current);
      unseed();
    };
  }, []);

  /** Only the latest message gets a reply. */
  const sendMessage = (typed: string) => {
    const text = typed.trim();
    if (!text) return;
    pushMessages([makeUserMessage(text)]);
    noteActivity('turn-start');
    const response = getDemoResponse(text);
    clearTimeout(pendingReply.current);
    pendingReply.current = setTimeout(
      () => answerWith(response),
      response.toolCall ? TOOL_REPLY_MS : REPLY_MS,
    );
  };

  return { sendMessage, sessionId: DEMO_SESSION_ID };
}

function answerWith({ text, toolCall }: DemoResponse): void {
  const tools = toolCall
    ? [makeToolCallMessage(toolCall.name, toolCall.description, toolCall.input, toolCall.result)]
    : [];
  pushMessages([...tools, makeAgentMessage(text)]);
  noteActivity('turn-end');
}

function noteActivity(kind: 'turn-start' | 'turn-end'): void {
  storage.getState().applySessionActivity(DEMO_SESSION_ID, { kind, at: Date.now() });
}
