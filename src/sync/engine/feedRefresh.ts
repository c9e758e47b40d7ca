/** Refreshes the account's feed, with the profiles of the users whom its items are about. */
import { captureAccount } from '@/sync/server/captureAccount';
import { frontendLog } from '@/utils/tauri';
import type { FeedItem } from '../account/feedItem';
import { type FeedPage, fetchFeed } from '../api/apiFeed';
import { storage } from '../store/storage';
import type { StorageState } from '../store/types';
import type { SyncContext } from './syncContext';

const PAGE_SIZE = 100;
/** The limit for one run; the next run continues from there. */
const ITEMS_MAX = 500;

type LoadedFeed = Pick<StorageState, 'feedItems' | 'feedHead'>;
type FetchPage = (options: { limit: number; after?: string }) => Promise<FeedPage>;

export async function refreshFeed(
  context: SyncContext,
  assumeUsers: (userIds: readonly string[]) => Promise<void>,
): Promise<void> {
  if (!context.hasServerAccess()) return;
  const isCurrent = captureAccount();
  const items = await fetchFeedItems(storage.getState(), fetchFeed);
  await assumeUsers(items.flatMap((item) => userOf(item) ?? []));
  if (!isCurrent()) return;
  const known = keepKnownFeedItems(items, storage.getState().users);
  storage.getState().applyFeedItems(known);
  const left = items.length - known.length;
  frontendLog(`📰 fetchFeed completed - loaded ${known.length} compatible items (${left} filtered)`, 'debug');
}

/** The items that are newer than the loaded ones; for a feed that was never loaded, its newest page. */
export async function fetchFeedItems(
  { feedItems, feedHead }: LoadedFeed,
  fetchPage: FetchPage,
): Promise<FeedItem[]> {
  if (feedHead === null) return (await fetchPage({ limit: PAGE_SIZE })).items;
  const loadedIds = new Set(feedItems.map(({ id }) => id));
  const found = new Map<string, FeedItem>();
  let after = feedHead;
  for (;;) {
    const { items, hasMore } = await fetchPage({ limit: PAGE_SIZE, after });
    for (const item of items) found.set(item.id, item);
    const last = items.at(-1);
    const reachedLoaded = items.some(({ id }) => loadedIds.has(id));
    if (!last || !hasMore || reachedLoaded || found.size >= ITEMS_MAX) return [...found.values()];
    after = last.cursor;
  }
}

/** An item about a user whom the server doesn't know has nothing to show. */
export function keepKnownFeedItems(items: readonly FeedItem[], users: StorageState['users']): FeedItem[] {
  return items.filter((item) => {
    const userId = userOf(item);
    return userId === null || Boolean(users.get(userId));
  });
}

function userOf({ body }: FeedItem): string | null {
  return body.kind === 'friend_request' || body.kind === 'friend_accepted' ? body.uid : null;
}
