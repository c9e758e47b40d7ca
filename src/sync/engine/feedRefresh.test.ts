import { expect, test } from 'vitest';
import type { FeedBody, FeedItem } from '../account/feedItem';
import { fetchFeedItems, keepKnownFeedItems } from './feedRefresh';

const itemOf = (counter: number, body: FeedBody = { kind: 'text', text: '' }): FeedItem => ({
  id: `i${counter}`,
  body,
  repeatKey: null,
  cursor: `0-${counter}`,
  createdAt: counter,
  counter,
});

/** A feed of so many items, in pages of two after a cursor. */
async function fetchFrom(count: number, feedItems: FeedItem[], feedHead: string | null) {
  const requested: (string | undefined)[] = [];
  const found = await fetchFeedItems({ feedItems, feedHead }, async ({ after }) => {
    requested.push(after);
    const first = after === undefined ? count - 1 : Number(after.slice(2)) + 1;
    const items = [first, first + 1].filter((counter) => counter <= count).map((counter) => itemOf(counter));
    return { items, hasMore: first + 1 < count || after === undefined };
  });
  return { requested: requested, found: found.map(({ counter }) => counter) };
}

test('a first load requests the newest page, a later one all items since', async () => {
  expect(await fetchFrom(9, [], null)).toEqual({ requested: [undefined], found: [8, 9] });
  expect(await fetchFrom(7, [itemOf(2)], '0-2')).toEqual({
    requested: ['0-2', '0-4', '0-6'],
    found: [3, 4, 5, 6, 7],
  });
  expect(await fetchFrom(9, [itemOf(3)], '0-2')).toEqual({ requested: ['0-2'], found: [3, 4] });
});

test('items about users whom the server does not know are left out', () => {
  const profile = {
    id: 'ada',
    firstName: '',
    lastName: null,
    avatar: null,
    username: 'ada',
    bio: null,
    status: 'none',
  } as const;
  const items = [
    itemOf(1),
    itemOf(2, { kind: 'friend_request', uid: 'ada' }),
    itemOf(3, { kind: 'friend_accepted', uid: 'gone' }),
    itemOf(4, { kind: 'friend_accepted', uid: 'never looked up' }),
  ];
  const known = keepKnownFeedItems(
    items,
    new Map([
      ['ada', profile],
      ['gone', null],
    ]),
  );
  expect(known.map(({ counter }) => counter)).toEqual([1, 2]);
});
