/** Maps a list with at most `limit` calls at a time; the results keep its order. Rejects with the first failure. */
export async function mapWithConcurrency<Item, Result>(
  items: readonly Item[],
  limit: number,
  worker: (item: Item) => Promise<Result>,
): Promise<Result[]> {
  const results: Result[] = [];
  // All workers draw from the one iterator.
  const left = items.entries();
  const work = async () => {
    for (const [index, item] of left) results[index] = await worker(item);
  };
  await Promise.all(Array.from({ length: Math.min(limit, items.length) }, work));
  return results;
}
