/*
 * Checks how a session's row is turned into one state with its flags, and how the end of a chat is
 * searched for a running tool. The last test joins both: work in progress or a message being sent
 * means waiting, unless the chat already shows a tool at work. Rows and tool calls start from idle
 * or running defaults, and each case overrides just what it is about.
 */
import { describe, expect, test } from 'vitest';
import { mergeSessionRow } from '../store/mergeSessionRow';
import { sessionRow } from '../store/testRecords.fixture';
import type { Session } from '../store/types';
import { buildTimelineChatItems } from '../transcript/items/chatItems';
import type { ToolCall, ToolCallMessage } from '../transcript/reducer/reducerTypes';
import {
  hasRunningTailChatItem,
  resolveSessionRuntimeState,
  selectSessionAwaitingTailOutput,
  selectSessionBackgroundRunCount,
} from './runtimeState';

const waiting = { presence: 'online', agentState: null, thinking: false, backgroundRunCount: 0 } as const;
/**
 * The state depends on whether `requests` has any key at all; what the request holds is not looked
 * at.
 */
const openRequest = { requests: { call: { tool: 'Bash' } } };

function toolCall(name: string, tool: Partial<ToolCall> = {}): ToolCallMessage {
  return {
    kind: 'tool-call',
    id: name,
    createdAt: 0,
    children: [],
    tool: {
      name,
      state: 'running',
      input: {},
      createdAt: 0,
      startedAt: 0,
      completedAt: null,
      description: null,
      ...tool,
    },
  };
}

// Several cases set two signals at once to fix their precedence: absence outranks thinking, and an
// open request outranks it too, leaving both flags false.
test.each<[string, Partial<Session>, string]>([
  ['an absent one', { presence: 5, thinking: true }, 'disconnected'],
  ['one that asks while it thinks', { agentState: openRequest, thinking: true }, 'permission_required'],
  ['one that waits for an action', { thinkingStatus: 'requires_action' }, 'permission_required'],
  [
    'one that compresses',
    { thinking: true, thinkingStatus: 'compressing' },
    'compressing, busy, in progress',
  ],
  ['one with a run in the background', { backgroundRunCount: 1 }, 'background, in progress'],
  ['an idle one', {}, 'waiting'],
])('the state of a session: %s', (_name, change, expected) => {
  const { state, isBusy, inProgress } = resolveSessionRuntimeState({ ...waiting, ...change });
  // Flags that are false drop out of the text, so `background, in progress` also asserts that the
  // session is not busy.
  expect([state, isBusy && 'busy', inProgress && 'in progress'].filter(Boolean).join(', ')).toBe(expected);
});

// 2.7 is rounded down to 2, while a negative number, NaN and a missing value each fail a check and
// give 0.
test('background runs are a whole number, whatever the row holds', () => {
  const counts = [2.7, -1, Number.NaN, undefined];
  expect(counts.map((backgroundRunCount) => selectSessionBackgroundRunCount({ backgroundRunCount }))).toEqual(
    [2, 0, 0, 0],
  );
});

describe('the end of a chat shows a tool at work', () => {
  const running = toolCall('Bash');
  const finished = toolCall('Read', { state: 'completed' });
  // Its state is still `running`, as by default; only the pending permission keeps it from
  // counting as work.
  const asking = toolCall('Bash', { permission: { id: 'call', status: 'pending' } });
  const answer = { kind: 'agent-text', id: 'answer', createdAt: 0, text: 'Done' } as const;

  test.each([
    ['when it runs', [running], true],
    ['before a plan update', [running, toolCall(' TodoWrite ')], true],
    ['within a group', buildTimelineChatItems([running, finished]), true],
    ['not while it asks for leave', [asking], false],
    ['not when something followed', [running, answer], false],
    ['not in a finished group', buildTimelineChatItems([finished]), false],
    ['not among plan updates alone', [toolCall('update_plan')], false],
  ])('%s', (_name, items, expected) => {
    expect(hasRunningTailChatItem(items)).toBe(expected);
  });
});

test('the user waits for output while work goes on or a message is on its way, and no tool is seen at work', () => {
  const session = mergeSessionRow(undefined, sessionRow());
  // This counts as work only while the merged row is online and has no open request, since either
  // check comes before `thinking`.
  const thinking = { ...session, thinking: true };
  const payload = {
    id: 'm',
    text: '',
    images: [],
    skills: [],
    attachments: [],
    goalMode: false,
    goalBudget: null,
    createdAt: 0,
  };
  const sending = [{ id: 'm', state: 'sending', payload } as const];
  const chatItems = [toolCall('Bash')];
  // The third case has both reasons to wait, yet the visible running tool overrules them. In the
  // last, a missing session counts as not working.
  expect(
    [
      { session: thinking, submissions: [], chatItems: [] },
      { session, submissions: sending, chatItems: [] },
      { session: thinking, submissions: sending, chatItems },
      { session, submissions: [], chatItems: [] },
      { session: null, submissions: [], chatItems: [] },
    ].map(selectSessionAwaitingTailOutput),
  ).toEqual([true, true, false, false, false]);
});
