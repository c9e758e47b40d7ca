import type { LoadRequest } from '@/loading/keyedLoader';
import { useKeyedLoad } from '@/loading/useKeyedLoad';
import { checkPrefixAvailable, fetchHostedMachines } from '@/sync/api/apiHostedMachines';
import type { TextKey } from '@/text';
import { pause } from '@/utils/pause';

const REST_MS = 400;

export type PrefixCheck =
  | { kind: 'idle' | 'checking' | 'ok' }
  | {
      kind: 'bad';
      /** The server's explanation. Without one, the text of the key is shown. */
      reason: string | null;
      reasonKey: TextKey;
    };

/** Checks whether a site's name is available, once the user stops typing. */
export function usePrefixCheck(prefix: string): PrefixCheck {
  const { data = { kind: 'checking' } } = useKeyedLoad(prefix, checkPrefix, { deadlineMs: null });
  return prefix ? data : { kind: 'idle' };
}

async function checkPrefix(prefix: string, { signal }: LoadRequest): Promise<PrefixCheck> {
  await pause(REST_MS, signal);
  if (signal.aborted) return { kind: 'checking' };
  try {
    const { available, reason } = await checkPrefixAvailable(prefix);
    if (available) return { kind: 'ok' };
    // It may come from an order whose answer was lost.
    const isOwn = await fetchHostedMachines().then(
      (sites) => sites.some(({ sitePrefix }) => sitePrefix === prefix),
      () => false,
    );
    return isOwn
      ? { kind: 'bad', reason: null, reasonKey: 'i18nSettings.hostedNameIsYours' }
      : { kind: 'bad', reason, reasonKey: 'i18nSettings.unavailable' };
  } catch {
    return { kind: 'bad', reason: null, reasonKey: 'i18nSettings.checkFailedPleaseTryAgain' };
  }
}
