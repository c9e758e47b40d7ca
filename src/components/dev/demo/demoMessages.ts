/** Creates the messages of the demo conversation, and adds them to its transcript. */
import { storage } from '@/sync/store/storage';
import { layOutMessages } from '@/sync/store/transcriptWrite';
import type {
  AgentTextMessage,
  DisplayMessage,
  ToolCallMessage,
  UserTextMessage,
} from '@/sync/transcript/reducer/reducerTypes';
import { withEntry } from '@/utils/mapEntries';

export const DEMO_SESSION_ID = 'demo-session';

const TOOL_DURATION_MS = 500;

let idCount = 0;

export function resetDemoIds(): void {
  idCount = 0;
}

export function makeId(): string {
  return `demo-msg-${Date.now()}-${idCount++}`;
}

export function makeUserMessage(text: string): UserTextMessage {
  return { kind: 'user-text', id: makeId(), createdAt: Date.now(), text };
}

export function makeAgentMessage(text: string): AgentTextMessage {
  return { kind: 'agent-text', id: makeId(), createdAt: Date.now(), text };
}

export function makeToolCallMessage(
  name: string,
  description: string,
  input: object,
  result: unknown,
): ToolCallMessage {
  const createdAt = Date.now();
  return {
    kind: 'tool-call',
    id: makeId(),
    createdAt,
    tool: {
      name,
      state: 'completed',
      input,
      createdAt,
      startedAt: createdAt,
      completedAt: createdAt + TOOL_DURATION_MS,
      description,
      result,
    },
    children: [],
  };
}

/** Does nothing once the demo has closed. */
export function pushMessages(added: readonly DisplayMessage[]): void {
  const { sessionMessages } = storage.getState();
  const transcript = sessionMessages.get(DEMO_SESSION_ID);
  if (!transcript) return;
  const messages = [...transcript.messages, ...added].sort((a, b) => a.createdAt - b.createdAt);
  storage.setState({
    sessionMessages: withEntry(sessionMessages, DEMO_SESSION_ID, {
      ...transcript,
      ...layOutMessages(transcript, messages),
    }),
  });
}
