/** Reads the account's feed page by page. */
import { z } from 'zod';
import { frontendLog } from '@/utils/tauri';
import { type FeedItem, FeedItemSchema, feedCounter } from '../account/feedItem';
import { getServerUrl, isServerAvailable } from '../server/serverConfig';
import { askServerIfSignedIn } from './askServer';

/**
 * The counter is left out because readPage derives it from the cursor. A single item that doesn't
 * fit the schema fails the whole page.
 */
const FeedResponseSchema = z.object({
  items: z.array(FeedItemSchema.omit({ counter: true })),
  hasMore: z.boolean(),
});

export type FeedPage = { items: FeedItem[]; hasMore: boolean };

/**
 * One shared object serves every such answer, so callers must not change its items.
 */
const NO_ITEMS: FeedPage = { items: [], hasMore: false };

/** `before` and `after` are cursors of items. */
export async function fetchFeed(
  options: { limit?: number; before?: string; after?: string } = {},
): Promise<FeedPage> {
  if (!isServerAvailable()) return NO_ITEMS;
  const { limit, before, after } = options;
  // Spreading 0, an empty string or undefined adds nothing: a limit of 0 with an empty `before`
  // asks for plain /v1/feed, while limit 100 with after 0-7 gives ?limit=100&after=0-7.
  const query = new URLSearchParams({
    ...(limit && { limit: String(limit) }),
    ...(before && { before }),
    ...(after && { after }),
  }).toString();
  const path = query ? `/v1/feed?${query}` : '/v1/feed';
  frontendLog(`📰 Fetching feed: ${getServerUrl()}${path}`, 'debug');
  return askServerIfSignedIn(path, { failure: 'Failed to fetch feed', read: readPage }, NO_ITEMS);
}

function readPage(answer: unknown): FeedPage {
  const { data: page } = FeedResponseSchema.safeParse(answer);
  if (!page) throw new Error('Invalid feed response format');
  return { ...page, items: page.items.map((item) => ({ ...item, counter: feedCounter(item.cursor) })) };
}
