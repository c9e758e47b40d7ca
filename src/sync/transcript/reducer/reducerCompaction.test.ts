/*
 * Reads records into a reducer state, cuts the state down to a window of messages, then reads more
 * records and checks what comes back. What was cut off must either return when its record is read
 * again or stay silent. Some tests compact twice, because the first round removes rows that the
 * second can then no longer consult.
 */
import { expect, test } from 'vitest';
import { createReducer, reducer } from './messageReducer';
import { compactReducerStateToMessages } from './reducerCompaction';
import type { DisplayMessage } from './reducerTypes';
import { agent, call, result, side, task, text } from './testRecords.fixture';

/** Every message with its tool's state, each followed by its children. */
const listed = (messages: readonly DisplayMessage[]): string[] =>
  messages.flatMap((message) =>
    message.kind === 'tool-call'
      ? [`${message.id} ${message.tool.state}`, ...listed(message.children)]
      : message.id,
  );

test('a running sub-agent goes on after a compaction, with those that it has started itself', () => {
  const state = createReducer();
  const records = [
    agent('old', 1, text('Gone')),
    agent('a', 2, task('outer')),
    side('b', 3, 'outer', call('x'), task('inner')),
    side('c', 4, 'inner', call('y')),
  ];
  const { messages } = reducer(state, records);
  compactReducerStateToMessages(state, messages.slice(1));
  compactReducerStateToMessages(state, messages.slice(1));

  const answers = [side('d', 5, 'outer', result('x')), side('e', 6, 'inner', result('y'))];
  // This record names no task call, only its parent `c`. It can land under `inner` only if
  // `uuidToSidechainId` came through both compactions.
  const byElement = side('f', 7, null, text('By its parent element', { parentUUID: 'c' }));
  expect(listed(reducer(state, [...records.slice(1), ...answers, byElement]).messages)).toEqual([
    'a#tool:outer running',
    'b#sidechain-tool:x completed',
    'b#sidechain-tool:inner running',
    'c#sidechain-tool:y completed',
    'f#0',
  ]);
});

test('a sub-agent whose task call has left the window writes nothing into the main chain until it has ended', () => {
  const state = createReducer();
  reducer(state, [agent('a', 1, task('t')), side('b', 2, 't', text('Hm'))]);
  const { messages } = reducer(state, [agent('c', 3, text('Newer'))]);
  // In the first round the task's own row says that it is running. That compaction removes the
  // row, so in the second round the lack of a pending result has to say it.
  for (const id of ['d', 'e']) {
    compactReducerStateToMessages(state, messages);
    expect(reducer(state, [side(id, 4, 't', text('Still at work'))]).messages).toEqual([]);
  }
  // The call has no row any more, so its result is put among `pendingToolResults`. The next
  // compaction takes that as the end of the task and forgets it.
  reducer(state, [agent('r', 5, result('t'))]);
  compactReducerStateToMessages(state, messages);
  expect([...state.messages.keys()]).toEqual(['c#0']);
  expect(state.sidechains.size + state.tracerState.toolIdToTaskId.size).toBe(0);
});

test('a record that is partly in the window yields its other part when it is read again', () => {
  const state = createReducer();
  const record = agent('a', 1, text('Let me see'), call('x'));
  const { messages } = reducer(state, [record, agent('r', 1, result('x')), agent('b', 2, text('Seen'))]);
  // Only `a#0` is cut off. Record `a` then counts as cut and loses its entry in `messageIds`, so
  // it can be read again, while the row of `x` is still there and must not be reported twice.
  compactReducerStateToMessages(state, messages.slice(1));
  expect(listed(messages)).toEqual(['a#0', 'b#0', 'a#tool:x completed']);
  expect(listed(reducer(state, [record, agent('b', 2, text('Seen'))]).messages)).toEqual(['a#0']);
});

test('a task call that was cut off from the rest of its record comes back with its own side chain', () => {
  const state = createReducer();
  const record = agent('a', 1, task('A'), task('B'));
  const { messages } = reducer(state, [
    record,
    side('b', 2, 'A', text('Of A')),
    side('c', 3, 'B', text('Of B')),
  ]);
  compactReducerStateToMessages(state, messages.slice(1));
  // The row of `A` went in the first round, so this one finds the record of its side chain through
  // `toolIdToTaskId`.
  compactReducerStateToMessages(state, messages.slice(1));
  expect(listed(reducer(state, [record]).messages)).toEqual(['a#tool:A running', 'b#0']);
});
