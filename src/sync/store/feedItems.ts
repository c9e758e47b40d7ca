/*
 * Merges a page of feed items into the loaded feed and returns new values, leaving the current
 * list as it was.
 */
import { type FeedItem, feedCounter } from '../account/feedItem';
import type { StorageState } from './types';

type LoadedFeed = Pick<StorageState, 'feedItems' | 'feedHead' | 'feedTail'>;

/** An item that is new to the feed takes the place of the one with its repeat key. */
export function mergeFeedItems(current: LoadedFeed, incoming: readonly FeedItem[]): LoadedFeed {
  const feedItems = [...current.feedItems];
  const knownIds = new Set(feedItems.map(({ id }) => id));
  let { feedHead, feedTail } = current;
  for (const item of incoming) {
    if (!knownIds.has(item.id)) {
      knownIds.add(item.id);
      const replaced = item.repeatKey
        ? feedItems.findIndex(({ repeatKey }) => repeatKey === item.repeatKey)
        : -1;
      if (replaced >= 0) feedItems.splice(replaced, 1);
      feedItems.push(item);
    }
    // Known items are compared too. The cursors only ever widen: when the item that gave the tail
    // is replaced by its repeat key, the tail stays where it was.
    if (feedHead === null || item.counter > feedCounter(feedHead)) feedHead = item.cursor;
    if (feedTail === null || item.counter < feedCounter(feedTail)) feedTail = item.cursor;
  }
  feedItems.sort((a, b) => b.counter - a.counter);
  return { feedItems, feedHead, feedTail };
}
