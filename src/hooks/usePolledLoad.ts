import type { LoadRequest } from '@/loading/keyedLoader';
import { isKeySet, type StateKey } from '@/loading/useKeyedInstance';
import { type KeyedLoad, type KeyedLoadOptions, useKeyedLoad } from '@/loading/useKeyedLoad';
import { useActivePoll } from './useActivePoll';

/**
 * `useKeyedLoad` that also loads every `intervalMs` (0 for never) while its screen is in use. It is a hook of its own
 * because it needs a navigator above it.
 */
export function usePolledLoad<const Key extends StateKey, Data>(
  key: Key | null | undefined,
  load: (key: Key, request: LoadRequest) => Promise<Data>,
  { intervalMs, ...options }: KeyedLoadOptions<NoInfer<Data>> & { intervalMs: number },
): KeyedLoad<Data> {
  const loaded = useKeyedLoad(key, load, options);
  const poll = () => {
    // A load that takes longer than the interval would be replaced again and again, and never end.
    if (!loaded.loading) void loaded.reload({ force: false });
  };
  useActivePoll(poll, intervalMs, isKeySet(key));
  return loaded;
}
