import { useEffect } from 'react';
import { useAuth } from '@/auth/AuthContext';
import { balanceNews } from '@/sync/account/balanceNews';
import { type BalanceStatus, fetchBalanceStatus } from '@/sync/api/apiBalance';
import type { KeyedLoad } from './useKeyedLoad';
import { usePolledLoad } from './usePolledLoad';

const REFRESH_MS = 60_000;

/**
 * The signed-in account's balance, kept current while its screen is in use. There is none while nobody is signed in. A
 * balance belongs to its account: when another one signs in, it goes, and so does an answer that was on its way.
 */
export function useBalanceStatus({ enabled = true } = {}): KeyedLoad<BalanceStatus> {
  const { credentials } = useAuth();
  // A renewed token changes nothing, unless it is all that is known of the account.
  const account = credentials && (credentials.userId || credentials.accessToken);
  const load = usePolledLoad(enabled ? account : null, () => fetchBalanceStatus(), {
    intervalMs: REFRESH_MS,
  });
  useBalanceNews(load.reload);
  return load;
}

/** Reads the balance again at once when a payment may have changed it. */
export function useBalanceNews(reload: () => Promise<void>): void {
  useEffect(() => balanceNews.subscribe(() => void reload()), [reload]);
}
