import { expect, test } from 'vitest';
import { agentText, idsOf, thinking, toolCall } from './displayMessages.fixture';
import { mergeToolGroupDetails, stripCompletedToolDetails } from './toolDetails';

test('a finished call keeps its step and loses what only its details show', () => {
  const call = toolCall(
    'a',
    { input: { path: 'x/a.ts' }, result: null, callId: 'c', description: 'Reads' },
    { children: [agentText('side')], resultRealID: 'r' },
  );
  const [stripped] = stripCompletedToolDetails([call]);
  const { result, ...tool } = call.tool;
  expect(stripped).toStrictEqual({
    ...call,
    tool: { ...tool, input: {}, step: { kind: 'read', detail: 'a.ts' } },
    children: [],
    sidechainRecordIds: ['side'],
  });
  expect(stripCompletedToolDetails([stripped ?? call])[0]).toBe(stripped);
});

test('what may still be looked at stays whole', () => {
  const result = { cardId: 'k', permissionPending: true };
  const messages = [
    agentText('t'),
    toolCall('a', { state: 'running', input: { path: 'a' } }),
    toolCall('b', { name: 'dispatch_task', input: { tasks: [{ title: 'Sort' }] }, result: 'ok' }),
    toolCall('c', { name: 'decision', result: 'yes' }),
    toolCall('d', { result }),
    toolCall('e', { name: 'mcp__clock__open', result: '```mcp-ui-resource\n{}\n```' }),
  ];
  const stripped = stripCompletedToolDetails(messages);
  expect(stripped.map((message, index) => message === messages[index])).not.toContain(false);
});

const full = { result: 'full' };

test('an expanded group shows its own rows, whatever else their record contains', () => {
  const members = [thinking('r#0'), toolCall('r#tool:c', { callId: 'c' })];
  const details = [agentText('r#1'), toolCall('r#tool:c', { callId: 'c', ...full }), thinking('r#0')];
  expect(mergeToolGroupDetails(members, details)).toEqual([details[2], details[1]]);
  expect(mergeToolGroupDetails(members.slice(1), details)).toEqual([details[1]]);
  expect(mergeToolGroupDetails(members.slice(1), details.slice(0, 1))).toEqual(members.slice(1));
});

test('details under other ids are found by their call, then by their place in the record', () => {
  const members = [toolCall('r#1'), toolCall('r#2', { callId: 'c' }), toolCall('r#3')];
  const details = [
    toolCall('r#a', { callId: 'c', result: 'of the call' }),
    toolCall('r#b', { result: 'first' }),
    toolCall('r#c', { result: 'second' }),
  ];
  const merged = mergeToolGroupDetails(members, details);
  expect(idsOf(merged)).toEqual(['r#1', 'r#2', 'r#3']);
  expect(merged).toMatchObject([
    { tool: { result: 'first' } },
    { tool: { result: 'of the call' } },
    { tool: { result: 'second' } },
  ]);
  const again = mergeToolGroupDetails(members, details);
  expect(again.map((message, index) => message === merged[index])).toEqual([true, true, true]);
});

test('details never change how far a call is', () => {
  const members = [toolCall('a', { state: 'running' }), toolCall('b', { input: { stdout: '1, 2, 3' } })];
  const details = [toolCall('a', full), toolCall('b', { state: 'running', input: { stdout: '1' } })];
  expect(mergeToolGroupDetails(members, details)).toBe(members);
  expect(mergeToolGroupDetails(members, [])).toBe(members);
});

test('a refused call, whose records have no end, stays refused and shows what it was meant to do', () => {
  const members = [toolCall('a', { state: 'error' })];
  const details = [toolCall('a', { state: 'running', input: { command: 'rm -rf beds' } })];
  const merged = mergeToolGroupDetails(members, details);
  expect(merged).toMatchObject([{ tool: { state: 'error', input: { command: 'rm -rf beds' } } }]);
  expect(mergeToolGroupDetails(members, details)[0]).toBe(merged[0]);
});

test("a call keeps the user's answer to its request, which its records may not hold", () => {
  const member = toolCall('a', { permission: { id: 'a', status: 'approved', allowedTools: ['Bash'] } });
  const { permission } = member.tool;
  expect(mergeToolGroupDetails([member], [toolCall('a', full)])).toMatchObject([
    { tool: { ...full, permission } },
  ]);
});
