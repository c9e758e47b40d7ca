import { useEffect } from 'react';
import { useAuth } from '@/auth/AuthContext';
import { type KeyedLoad, useKeyedLoad } from '@/loading/useKeyedLoad';
import { balanceNews } from '@/sync/account/balanceNews';
import { type BalanceStatus, fetchBalanceStatus } from '@/sync/api/apiBalance';
import { usePolledLoad } from './usePolledLoad';

const REFRESH_MS = 60_000;

/**
 * The signed-in account's balance, kept current while its screen is in use. There is none while nobody is signed in. A
 * balance belongs to its account: when another one signs in, it goes, and so does an answer that was on its way.
 */
export function useBalanceStatus({ enabled = true } = {}): KeyedLoad<BalanceStatus> {
  const account = useAccountKey();
  const load = usePolledLoad(enabled ? account : null, () => fetchBalanceStatus(), {
    intervalMs: REFRESH_MS,
  });
  useBalanceNews(load.reload);
  return load;
}

/** The same for a dialog: it lies outside of the navigator, which a poll needs, so the balance is only read when it opens. */
export function useBalanceInDialog({ enabled = true } = {}): KeyedLoad<BalanceStatus> {
  const account = useAccountKey();
  const load = useKeyedLoad(enabled ? account : null, () => fetchBalanceStatus());
  useBalanceNews(load.reload);
  return load;
}

/** A renewed token changes nothing, unless it is all that is known of the account. */
function useAccountKey(): string | null {
  const { credentials } = useAuth();
  return credentials && (credentials.userId || credentials.accessToken);
}

/** Reads the balance again at once when a payment may have changed it. */
function useBalanceNews(reload: () => Promise<void>): void {
  useEffect(() => balanceNews.subscribe(() => void reload()), [reload]);
}
