/*
 * Checks how display messages become rows of the chat list, and how those rows survive an update.
 * Messages from the fixture go through buildTimelineChatItems, and the resulting rows are compared
 * as short strings of ids. Tool groups are also built directly, to check their counts, steps,
 * record ids and the decision to reload on expanding. The last two tests cover the reuse of row
 * objects between two builds and the choice of the answer that closes a turn.
 */
import { expect, test } from 'vitest';
import type { DisplayMessage } from '../reducer/reducerTypes';
import {
  buildTimelineChatItems,
  collectTurnFinalAgentTextIds,
  reconcileTimelineChatItems,
} from './chatItems';
import {
  agentText,
  idsOf,
  imageRow,
  thinking,
  toolCall,
  toolCalls,
  userText,
} from './displayMessages.fixture';
import { createToolGroup, toolGroupExpandCatchUp } from './toolGroup';

const pending = { permission: { id: 'p', status: 'pending' } } as const;
const approved = { permission: { id: 'p', status: 'approved' } } as const;
/**
 * Unlike the two permissions above, this call carries its request in its result, as JSON text with
 * permissionPending and a card id.
 */
const parked = { result: '{"permissionPending":true,"cardId":"k"}' };
const page = { result: 'Ready.\n```mcp-ui-resource\n{"uri":"ui://clock"}\n```' };
/**
 * Writes a folded row as its id with its members in brackets, and a message that stands alone as
 * its bare id. An expected 'a' therefore means that the call was not folded, while
 * 'tool-group-a(a)' is a group of one.
 */
const shown = (messages: DisplayMessage[], limit?: number) =>
  buildTimelineChatItems(messages, limit).map((item) =>
    'messages' in item ? `${item.id}(${idsOf(item.messages)})` : item.id,
  );
/**
 * The fresh set means that no id is taken yet, so a group built here never has to avoid the id of
 * another.
 */
const groupOf = (...messages: DisplayMessage[]) => createToolGroup(messages, new Set());

// A folded row is named after the record of its first member, the part before "#". If that name is
// taken, the full message id is used: in the last case 'r#0' gives tool-group-r, so the later
// 'r#tool:c' becomes tool-group-r#tool:c. Images have their own prefix, so tool-images-r does not
// clash with tool-group-r. In the first case the image between two calls does not split their run;
// it moves behind the group.
test.each<[string, DisplayMessage[], string[]]>([
  ['nothing', [], []],
  [
    'images made during a run follow it',
    [toolCall('a'), imageRow('x'), toolCall('b'), agentText('t')],
    ['tool-group-a(a,b)', 'tool-images-x(x)', 't'],
  ],
  [
    'images without a run',
    [imageRow('x'), userText('u'), imageRow('y')],
    ['tool-images-x(x)', 'u', 'tool-images-y(y)'],
  ],
  [
    'a plan update splits a run',
    [thinking('a'), toolCall('p', { name: ' TodoWrite' }), toolCall('b')],
    ['tool-group-a(a)', 'p', 'tool-group-b(b)'],
  ],
  [
    'what waits for the user stands alone',
    [
      toolCall('a', pending),
      toolCall('b', approved),
      toolCall('c', { name: 'ask_user' }),
      toolCall('d', parked),
    ],
    ['a', 'tool-group-b(b)', 'c', 'd'],
  ],
  [
    'an interface that a tool returns stands alone, and a file that quotes one folds',
    [toolCall('a', { name: 'mcp__clock__open', ...page }), toolCall('b', { name: 'Read', ...page })],
    ['a', 'tool-group-b(b)'],
  ],
  [
    'a dispatched thread stands alone, and a list of them folds until it has started',
    [
      toolCall('a', { name: 'dispatch_task', state: 'running' }),
      toolCall('b', { name: 'dispatch_task', state: 'running', input: { tasks: [] } }),
      toolCall('c', { name: 'dispatch_task', input: { tasks: [] } }),
    ],
    ['a', 'tool-group-b(b)', 'c'],
  ],
  [
    'rows of one record keep ids of their own',
    [thinking('r#0'), imageRow('r#1'), agentText('r#2'), toolCall('r#tool:c'), imageRow('r#3')],
    [
      'tool-group-r(r#0)',
      'tool-images-r(r#1)',
      'r#2',
      'tool-group-r#tool:c(r#tool:c)',
      'tool-images-r#3(r#3)',
    ],
  ],
])('%s', (_, messages, rows) => {
  expect(shown(messages)).toEqual(rows);
});

test('a long run becomes several groups', () => {
  // A row that is a plain message would yield false here instead of a number, so the expected
  // sizes also prove that nothing was left unfolded.
  const sizes = (limit?: number) =>
    buildTimelineChatItems(toolCalls(450), limit).map((item) => 'messages' in item && item.messages.length);
  expect(sizes()).toEqual([200, 200, 50]);
  // A limit of 0 turns splitting off, rather than making empty groups.
  expect(sizes(0)).toEqual([450]);
});

test('a group shows what its members did', () => {
  // One tool name for each counter except thinking, which the extra thought fills. Seven calls and
  // one thought make the total of 8.
  const names = ['memory_search', 'Grep', 'browser_view', 'apply_patch', 'Bash', 'browser', 'Task'];
  const calls = names.map((name, index) => toolCall(`c${index}`, { name }));
  expect(groupOf(thinking('t'), ...calls).summary).toEqual({
    thinking: 1,
    memory: 1,
    searches: 1,
    fileOps: 1,
    edits: 1,
    shell: 1,
    browser: 1,
    other: 1,
    total: 8,
  });
});

test('equal steps in a row show once, as the latest call', () => {
  const read = (id: string, path: string, state: 'running' | 'completed' = 'completed') =>
    toolCall(id, { state, input: { path } });
  // This call has no path in its input, so its detail can come only from the ready-made step.
  const stripped = toolCall('d', { step: { kind: 'read', detail: 'b' } });
  const { steps } = groupOf(
    read('a', 'x/a'),
    read('b', 'a'),
    read('c', 'a', 'running'),
    thinking('t'),
    stripped,
  );
  // The paths 'x/a' and 'a' both give the detail 'a', so the first three calls collapse into one
  // step with the id and state of the last, 'c'. The thought adds no step of its own.
  expect(steps).toEqual([
    { id: 'c', step: { kind: 'read', detail: 'a' }, state: 'running' },
    { id: 'd', step: { kind: 'read', detail: 'b' }, state: 'completed' },
  ]);
});

test('the details of a group need the records of every result, also where one record made several calls', () => {
  const group = groupOf(
    thinking('r#0'),
    toolCall('r#tool:a', {}, { resultRealID: 'r1' }),
    toolCall('r#tool:b', {}, { resultRealID: 'r2' }),
    toolCall('s#tool:c', {}, { resultRealID: 'r2' }),
    toolCall('live', {}, { realID: undefined }),
  );
  // A unit is one record with the records that hold its calls' results. Record r made two calls,
  // so it depends on r1 and r2 as well as itself. The call without a realID belongs to no record
  // and appears in no unit.
  expect(group.persistedMessageUnits).toEqual([
    { primaryId: 'r', dependencyIds: ['r', 'r1', 'r2'] },
    { primaryId: 's', dependencyIds: ['s', 'r2'] },
  ]);
  // The flat list names r2 once, although both units depend on it.
  expect(group.persistedMessageIds).toEqual(['r', 'r1', 'r2', 's']);
  expect(group.canLazyLoad).toBe(true);
});

test('expanding a group reloads the transcript if it contains a call that will never finish', () => {
  const running = groupOf(toolCall('a', { state: 'running' }));
  const local = groupOf(toolCall('b', {}, { realID: undefined }));
  const cases = [running, local, groupOf(toolCall('c')), { ...local, messages: [] }];
  // With false as the second argument, the running call asks for a reload; with true it does not.
  // The group without messages asks for one in both cases, and finished calls never do, whether or
  // not they have a record.
  expect(cases.map((group) => toolGroupExpandCatchUp(group, false))).toEqual([true, false, false, true]);
  expect(cases.map((group) => toolGroupExpandCatchUp(group, true))).toEqual([false, false, false, true]);
});

test('a new message changes the rows that it touches and no other', () => {
  const messages = [userText('u'), toolCall('a'), imageRow('x'), agentText('t'), toolCall('b')];
  const before = buildTimelineChatItems(messages);
  // The same list object must come back, not just an equal one, since identity is what tells the
  // caller that nothing changed.
  expect(reconcileTimelineChatItems(before, buildTimelineChatItems(messages))).toBe(before);

  const after = reconcileTimelineChatItems(before, buildTimelineChatItems([...messages, toolCall('c')]));
  // The new call joins the last group, which keeps its id but must be a new object. The four rows
  // before it keep their objects.
  expect(after.map((item, index) => item === before[index])).toEqual([true, true, true, true, false]);
  expect(after[4]).toMatchObject({ id: 'tool-group-b', summary: { total: 2 } });
});

test('the last answer before each message of the user closes a turn', () => {
  // An interim answer must not close a turn, even as the last message.
  const interim = agentText('i', { isInterim: true });
  const messages = [
    agentText('0'),
    userText('u'),
    agentText('a'),
    thinking('t'),
    agentText('b'),
    userText('v'),
    interim,
  ];
  // '0' comes before any message of the user and belongs to no turn; 'b' replaces 'a' as the later
  // answer. The turn of 'v' has only an interim answer so far, so it adds nothing until 'c'
  // arrives.
  expect([...collectTurnFinalAgentTextIds(messages)]).toEqual(['b']);
  expect([...collectTurnFinalAgentTextIds([...messages, agentText('c')])]).toEqual(['b', 'c']);
});
