/*
 * Checks how pages of the feed are merged by id, counter and repeat key, starting from an empty
 * feed and passing each result on as the next current state.
 */
import { expect, test } from 'vitest';
import type { FeedItem } from '../account/feedItem';
import { mergeFeedItems } from './feedItems';

const item = (id: string, counter: number, repeatKey: string | null = null): FeedItem => ({
  id,
  counter,
  repeatKey,
  cursor: `0-${counter}`,
  createdAt: counter,
  body: { kind: 'text', text: id },
});
const nothing = { feedItems: [], feedHead: null, feedTail: null };
const idsOf = ({ feedItems }: { feedItems: readonly FeedItem[] }) => feedItems.map(({ id }) => id);

test('pages of the feed meet in one list, the highest counter first', () => {
  const first = mergeFeedItems(nothing, [item('b', 9), item('c', 10)]);
  // `c` is known already and `d` comes twice within the page, so only `a` and one `d` are added,
  // at both ends of the counters 9 and 10.
  const merged = mergeFeedItems(first, [item('a', 2), item('c', 10), item('d', 11), item('d', 11)]);
  expect(idsOf(merged)).toEqual(['d', 'c', 'b', 'a']);
  expect([merged.feedHead, merged.feedTail]).toEqual(['0-11', '0-2']);
});

test('of items with one repeat key the last to arrive stays, also when it arrives again', () => {
  const current = mergeFeedItems(nothing, [item('other', 1, 'x'), item('old', 2, 'k'), item('plain', 3)]);
  const replaced = mergeFeedItems(current, [item('new', 4, 'k')]);
  expect(idsOf(replaced)).toEqual(['new', 'plain', 'other']);
  // The id `new` is known by now, so it neither replaces itself nor is added twice.
  expect(idsOf(mergeFeedItems(replaced, [item('new', 4, 'k')]))).toEqual(['new', 'plain', 'other']);
});
