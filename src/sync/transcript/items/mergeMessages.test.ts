/*
 * Checks how incoming messages are merged into a window and how unchanged rows keep their objects.
 * Messages without a seq are placed by their time; those with one follow the ledger, even where
 * their times run backwards. A message that is already known is replaced rather than added. The
 * order is mostly compared as a string of one-letter ids.
 */
import { expect, test } from 'vitest';
import type { DisplayMessage } from '../reducer/reducerTypes';
import { agentText, idsOf, toolCall, userText } from './displayMessages.fixture';
import { mergeDisplayMessages, reconcileRowIdentity } from './mergeMessages';

const at = (id: string, createdAt: number) => userText(id, createdAt);
const existing = [at('a', 10), at('b', 20)];

// Ties depend on the batch: a lone x at 10 goes before a, which has the same time, but w at 10
// goes after a when it comes together with later messages. At the end, x at 20 goes after b.
test.each([
  ['at the end', [at('x', 20)], 'abx'],
  ['at the start', [at('x', 10)], 'xab'],
  ['between the others', [at('x', 15)], 'axb'],
  ['around them, in the order of their times', [at('z', 30), at('x', 5), at('y', 5), at('w', 10)], 'xyawbz'],
  ['there once, however often they come', [at('x', 30), at('x', 30)], 'abx'],
])('new messages are put %s', (_, incoming, order) => {
  expect(idsOf(mergeDisplayMessages(existing, incoming)).join('')).toBe(order);
});

test('an older page goes before the rest of its last record, whose rows have the same time', () => {
  // All four times are equal, so time cannot decide; the page is expected before what the window
  // already holds.
  const rest = [at('c', 10), at('d', 10)];
  expect(idsOf(mergeDisplayMessages(rest, [at('a', 10), at('b', 10)])).join('')).toBe('abcd');
});

const stored = (id: string, seq: number, createdAt: number) => ({ ...at(id, createdAt), seq });

test.each([
  ['that follow', [stored('x', 4, 12), stored('y', 5, 13)], 'abcxy'],
  ['of an older page', [stored('x', -1, 11), stored('y', 0, 31)], 'xyabc'],
  ['that were overtaken', [stored('x', 2.5, 9)], 'abxc'],
  ['that were cut off from the first record', [stored('x', 1, 30)], 'xabc'],
  ['that were cut off from the last record', [stored('x', 3, 11)], 'abcx'],
  ['and one on its way', [at('z', 12), stored('x', 4, 13)], 'abczx'],
])('messages %s keep the order of the ledger when the clock was set back', (_, incoming, order) => {
  // The clock was set back between b and c. By time alone, x at 12 would land before a; its seq of
  // 4 puts it after c. An equal seq at an edge stays outside: 1 goes before a, 3 after c.
  const window = [stored('a', 1, 30), stored('b', 2, 31), stored('c', 3, 11)];
  expect(idsOf(mergeDisplayMessages(window, incoming)).join('')).toBe(order);
});

test('in whatever order they come, stored messages end up in that of the ledger', () => {
  const ledger = [30, 31, 11, 12, 32].map((createdAt, seq) => stored(String(seq), seq, createdAt));
  // Lists every order of the rows, by taking each as the first and ordering the rest. An empty
  // list must give one empty order; with none, the recursion would yield nothing and the loop
  // below would test nothing.
  const ordersOf = <T>(rows: readonly T[]): T[][] =>
    rows.length === 0
      ? [[]]
      : rows.flatMap((row) => ordersOf(rows.filter((r) => r !== row)).map((rest) => [row, ...rest]));
  // Six rows make 720 orders, each merged one row at a time. The message s has no seq.
  for (const order of ordersOf([...ledger, at('s', 20)])) {
    const merged = order.reduce<readonly DisplayMessage[]>(
      (window, row) => mergeDisplayMessages(window, [row]),
      [],
    );
    // The place of s depends on when it came, so it is taken out before comparing.
    expect(idsOf(merged).join('').replace('s', '')).toBe('01234');
  }
});

test('a message on its way stays at the end while others come in, however the clocks differ', () => {
  // Without a seq and with a time far ahead of the rest, this stands for a message that the ledger
  // does not hold yet.
  const sending = at('s', 99);
  const window = mergeDisplayMessages([stored('a', 1, 30), stored('b', 2, 31)], [sending]);
  const grown = mergeDisplayMessages(window, [stored('x', 3, 12), stored('y', 4, 13)]);
  expect(idsOf(grown).join('')).toBe('abxys');
  // Once s is stored, with seq 5 and time 14, it replaces the waiting one without moving or
  // doubling.
  expect(idsOf(mergeDisplayMessages(grown, [stored('s', 5, 14)])).join('')).toBe('abxys');
});

test('a known message is replaced in its place by its latest form', () => {
  const latest = agentText('a', { text: 'latest', createdAt: 12 });
  // The batch holds two forms of a, and the later one wins. Its new time of 12 does not matter for
  // its place.
  const merged = mergeDisplayMessages(existing, [agentText('a'), latest, at('x', 30)]);
  expect(merged.slice(0, 2)).toEqual([latest, existing[1]]);
  expect(idsOf(merged)).toEqual(['a', 'b', 'x']);
});

test("a message of the user's moves when the transcript gives it another time", () => {
  // Here b goes from 20 to 5 and so passes a at 10.
  expect(idsOf(mergeDisplayMessages(existing, [at('b', 5)]))).toEqual(['b', 'a']);
});

test('a merge that brings nothing new returns the same list', () => {
  expect(mergeDisplayMessages(existing, [])).toBe(existing);
  expect(mergeDisplayMessages(existing, existing.slice(1))).toBe(existing);
  // Into an empty window the messages are sorted by time, and b and c, both at 2, keep the order
  // in which they came.
  expect(idsOf(mergeDisplayMessages([], [at('b', 2), at('a', 1), at('c', 2)]))).toEqual(['a', 'b', 'c']);
});

test('rows that say the same keep their objects, wherever they stand now', () => {
  const rows: DisplayMessage[] = [userText('a'), toolCall('b', { input: { list: [1] } }), agentText('c')];
  // The clones are equal in content but are other objects, so getting rows itself back shows that
  // content is compared, down to the nested input.
  expect(reconcileRowIdentity(rows, structuredClone(rows))).toBe(rows);

  const unchanged = structuredClone(rows.slice(0, 2));
  const merged = [userText('new'), ...unchanged, agentText('c', { text: 'more' })];
  const kept = reconcileRowIdentity(rows, merged);
  expect(kept).toEqual(merged);
  // The index of each kept row in the old list, or -1 for a new object: a and b are reused
  // although both moved down by one, while c has another text.
  expect(kept.map((row) => rows.indexOf(row))).toEqual([-1, 0, 1, -1]);

  expect(reconcileRowIdentity(rows, rows.slice(1))).toEqual(rows.slice(1));
});
