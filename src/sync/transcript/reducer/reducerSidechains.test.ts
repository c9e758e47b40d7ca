/*
 * Feeds batches of records through the reducer and checks what comes back as a tree, in which a
 * sub-agent's rows are nested under the tool call that started it. Each test keeps one state
 * across its batches, so the order of the calls matters: a later batch meets the rows, chains and
 * waiting results that earlier ones left behind. Since the reducer returns changed messages, an
 * expected list can be shorter than the whole transcript.
 */
import { expect, test } from 'vitest';
import type { NormalizedMessage } from '../records/normalizedMessage';
import { createReducer, reducer } from './messageReducer';
import { compactReducerStateToMessages } from './reducerCompaction';
import type { DisplayMessage, ReducerState } from './reducerTypes';
import { agent, call, result, side, task, text } from './testRecords.fixture';

type Outline = string | { [id: string]: Outline[] };

/** Texts by their words, tool calls by id and state, with their children. */
function outline(messages: readonly DisplayMessage[]): Outline[] {
  return messages.map((message) => {
    if (message.kind !== 'tool-call') return 'text' in message ? message.text : message.kind;
    // The id tells which record made the row: `c#sidechain-tool:x` came from record c. A later
    // repeat of the call leaves that id as it is.
    const name = `${message.id} ${message.tool.state}`;
    return message.children.length > 0 ? { [name]: outline(message.children) } : name;
  });
}

const after = (state: ReducerState, ...records: NormalizedMessage[]) =>
  outline(reducer(state, records).messages);

test('what a sub-agent does shows under its task call, which is returned with each step', () => {
  const state = createReducer();
  const opening = { type: 'sidechain', uuid: 'b', prompt: 'Look', parentToolUseId: 't' } as const;
  expect(after(state, agent('a', 1, call('other'), task('t')))).toEqual([
    'a#tool:other running',
    'a#tool:t running',
  ]);
  // The unrelated call `other` is missing here, because nothing under it has changed.
  expect(after(state, side('b', 2, 't', opening), side('c', 3, 't', text('Hm'), call('x')))).toEqual([
    { 'a#tool:t running': ['Look', 'Hm', 'c#sidechain-tool:x running'] },
  ]);
  // Record c is read a second time and skipped by its id, so "Hm" isn't doubled. The result in d
  // belongs to x and turns that call alone to error, while the task keeps running.
  expect(
    after(state, side('d', 4, 't', result('x', { is_error: true })), side('c', 3, 't', text('Hm'))),
  ).toEqual([{ 'a#tool:t running': ['Look', 'Hm', 'c#sidechain-tool:x error'] }]);
});

test('two task calls of one record each show their own sub-agent', () => {
  const state = createReducer();
  reducer(state, [agent('a', 1, task('A'), task('B'))]);
  expect(after(state, side('b', 2, 'A', text('Of A')), side('c', 3, 'B', text('Of B')))).toEqual([
    { 'a#tool:A running': ['Of A'] },
    { 'a#tool:B running': ['Of B'] },
  ]);
});

test('the side chain of a nested task shows under that task, and is returned with the row of the main chain', () => {
  const state = createReducer();
  reducer(state, [agent('a', 1, task('outer')), side('b', 2, 'outer', task('inner'))]);
  expect(after(state, side('c', 3, 'inner', text('Deep')))).toEqual([
    { 'a#tool:outer running': [{ 'b#sidechain-tool:inner running': ['Deep'] }] },
  ]);
});

test('a nested task can find its place after its side chain has begun', () => {
  const state = createReducer();
  // The nested task names no chain, just a parent that hasn't been read. Its own chain already
  // collects "Deep", which shows as soon as record `lost` gives the task its place.
  const nested = side('b', 3, null, task('inner', { parentUUID: 'lost' }));
  const early = [agent('a', 1, task('outer')), nested, side('c', 4, 'inner', text('Deep'))];
  expect(after(state, ...early)).toEqual(['a#tool:outer running']);
  expect(after(state, side('lost', 2, 'outer', text('Hm')))).toEqual([
    { 'a#tool:outer running': ['Hm', { 'b#sidechain-tool:inner running': ['Deep'] }] },
  ]);
});

test('a repeated task call keeps its side chain', () => {
  const state = createReducer();
  reducer(state, [agent('b', 2, task('t')), side('c', 3, 't', text('one', { uuid: 'c' }))]);
  // Record d names no chain either and finds it through its parent c. The row keeps the id from b,
  // although a is the earlier record.
  expect(
    after(state, agent('a', 1, task('t')), side('d', 4, null, text('two', { parentUUID: 'c' }))),
  ).toEqual([{ 'b#tool:t running': ['one', 'two'] }]);
});

test('a page that begins inside a side chain shows nothing of it until its task call is read', () => {
  const state = createReducer();
  expect(after(state, side('c', 3, 't', text('two')), side('d', 4, 't', call('x')))).toEqual([]);
  // The row of "one" is read last but goes before "two", since a chain is kept in ledger order and
  // not in order of arrival.
  expect(after(state, agent('a', 1, task('t')), side('b', 2, 't', text('one')))).toEqual([
    { 'a#tool:t running': ['one', 'two', 'd#sidechain-tool:x running'] },
  ]);
});

test('a sub-agent that another kind of tool has started writes in the main chain, also after a compaction', () => {
  const state = createReducer();
  const { messages } = reducer(state, [agent('a', 1, call('s', { name: 'Skill' }))]);
  compactReducerStateToMessages(state, messages);
  expect(after(state, side('b', 2, 's', text('Hm')))).toEqual(['Hm']);
});

test("a sub-agent's call has one row, which takes a result that was read before its side chain was known", () => {
  const state = createReducer();
  // No row for x exists yet, so the result is buffered until record b brings the call. Record c
  // then repeats x in the same chain and adds a row for y alone.
  reducer(state, [side('r', 9, 't', result('x'))]);
  const records = [
    agent('a', 1, task('t')),
    side('b', 2, 't', call('x')),
    side('c', 3, 't', call('x'), call('y')),
  ];
  expect(after(state, ...records)).toEqual([
    { 'a#tool:t running': ['b#sidechain-tool:x completed', 'c#sidechain-tool:y running'] },
  ]);
});

test('records that claim to have started themselves show nothing and do no harm', () => {
  const state = createReducer();
  // These two form a circle: a waits for its parent b, while b lies in the chain that a's task
  // opens. The record `own` is a circle by itself, a task inside its own chain.
  const waiting = side('a', 1, null, task('x', { parentUUID: 'b' }));
  expect(after(state, side('own', 1, 'y', task('y')), waiting, side('b', 2, 'x', task('z')))).toEqual([]);
  // "Deep" hangs below the circle and stays hidden as well, but an ordinary record still gets
  // through.
  expect(after(state, side('c', 3, 'z', text('Deep')), agent('d', 4, text('Hello')))).toEqual(['Hello']);
});
