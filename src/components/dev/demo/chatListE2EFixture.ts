/** A long conversation for measuring the chat list in a browser. It is enabled by the query of the page's address. */
import { Platform } from 'react-native';
import type {
  AgentTextMessage,
  DisplayMessage,
  ToolCallMessage,
  UserTextMessage,
} from '@/sync/transcript/reducer/reducerTypes';

const DEFAULT_ROWS = 180;
const TALL_ROWS: ReadonlySet<number> = new Set([40, 100]);
const TALL_PARAGRAPHS = 160;
const TOOL_RUN_LENGTH = 18;
const TOOL_SPACING_MS = 50;

export function isChatListE2EFixture(): boolean {
  return fixtureParam('chatlistE2E') === '1';
}

/** Returns null if the address lacks the parameter, and on phones, which have no page address. */
export function fixtureParam(name: string): string | null {
  return Platform.OS === 'web' ? new URLSearchParams(window.location.search).get(name) : null;
}

export function makeChatListE2EMessages(): DisplayMessage[] {
  const count = Math.max(2, Number(fixtureParam('chatlistE2ERows')) || DEFAULT_ROWS);
  const hasTallRows = fixtureParam('chatlistE2EHuge') !== '0';
  const startsAt = Date.now() - count * 1000;
  const rows: DisplayMessage[] = Array.from({ length: count }, (_, index) =>
    textRow(index, startsAt + index * 1000, hasTallRows),
  );
  if (fixtureParam('chatlistE2ETools') === '1') {
    const place = Math.floor(count / 2);
    const run = Array.from({ length: TOOL_RUN_LENGTH }, (_, index) =>
      toolRunRow(index, startsAt + place * 1000 + index * TOOL_SPACING_MS),
    );
    rows.splice(place, 0, ...run);
  }
  return rows.sort((a, b) => a.createdAt - b.createdAt);
}

function textRow(index: number, createdAt: number, hasTallRows: boolean): UserTextMessage | AgentTextMessage {
  const paragraphs = hasTallRows && TALL_ROWS.has(index) ? TALL_PARAGRAPHS : 1 + (index % 7);
  const text = Array.from(
    { length: paragraphs },
    (_, paragraph) =>
      `Row ${index + 1}, paragraph ${paragraph + 1}: variable-height content for the measurement of lists.`,
  ).join('\n\n');
  return index % 2 === 0
    ? { kind: 'user-text', id: `chatlist-e2e-user-${index}`, createdAt, text }
    : { kind: 'agent-text', id: `chatlist-e2e-agent-${index}`, createdAt, text };
}

function toolRunRow(index: number, createdAt: number): AgentTextMessage | ToolCallMessage {
  if (index % 5 === 0) {
    return {
      kind: 'agent-text',
      id: `chatlist-e2e-thinking-${index}`,
      createdAt,
      text: `Thinking fixture ${index}: ${'height-stability '.repeat(30)}`,
      isThinking: true,
    };
  }
  return {
    kind: 'tool-call',
    id: `chatlist-e2e-tool-${index}`,
    createdAt,
    tool: {
      ...toolAndInput(index),
      callId: `chatlist-e2e-call-${index}`,
      state: 'completed',
      createdAt,
      startedAt: createdAt,
      completedAt: createdAt + 10,
      description: null,
      result: `tool fixture ${index}\n${'expanded payload line\n'.repeat(45)}`,
    },
    children: [],
  };
}

function toolAndInput(index: number): { name: string; input: object } {
  switch (index % 3) {
    case 0:
      return { name: 'grep', input: { pattern: `fixture-${index}`, path: '/demo' } };
    case 1: {
      const [oldText, newText] = ['before\n'.repeat(20), 'after\n'.repeat(40)];
      const file = `/demo/fixture-${index}.txt`;
      return { name: 'edit', input: { file_path: file, old_string: oldText, new_string: newText } };
    }
    default:
      return { name: 'shell', input: { command: `printf fixture-${index}` } };
  }
}
