/** Display messages for tests. Their ids are made as the reducer makes them: the record, "#" and a suffix. */
import type {
  AgentTextMessage,
  DisplayMessage,
  ToolCall,
  ToolCallMessage,
  UserTextMessage,
} from '../reducer/reducerTypes';

type Placed = { id: string; realID?: string; createdAt: number };

/**
 * The record is the part before the first "#": 'r#tool:c' belongs to record r, and an id without
 * "#" is its own record. Rows share the time 0 unless a test sets one.
 */
const placed = (id: string, createdAt = 0): Placed => ({ id, realID: id.split('#')[0], createdAt });

export const userText = (id: string, createdAt?: number): UserTextMessage => ({
  ...placed(id, createdAt),
  kind: 'user-text',
  text: 'hello',
});

/**
 * The extra fields are spread last, so they can replace any default, including the realID.
 */
export const agentText = (id: string, extra: Partial<AgentTextMessage> = {}): AgentTextMessage => ({
  ...placed(id),
  kind: 'agent-text',
  text: 'done',
  ...extra,
});

export const thinking = (id: string) => agentText(id, { isThinking: true });

/**
 * The text is a single blank, so the row has nothing to show but its image.
 */
export const imageRow = (id: string) => agentText(id, { text: ' ', images: [{ url: 'https://img.test/1' }] });

/**
 * The second argument changes the call itself, the third the message around it. By default the
 * call is a finished Read with an empty input and no result.
 */
export const toolCall = (
  id: string,
  tool: Partial<ToolCall> = {},
  extra: Partial<ToolCallMessage> = {},
): ToolCallMessage => ({
  ...placed(id),
  kind: 'tool-call',
  tool: {
    name: 'Read',
    state: 'completed',
    input: {},
    createdAt: 0,
    startedAt: 0,
    completedAt: 0,
    description: null,
    ...tool,
  },
  children: [],
  ...extra,
});

export const toolCalls = (count: number): DisplayMessage[] =>
  Array.from({ length: count }, (_, index) => toolCall(`c${index}`));

export const idsOf = (messages: readonly { id: string }[]): string[] => messages.map(({ id }) => id);
