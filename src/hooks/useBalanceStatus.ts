import { useAuth } from '@/auth/AuthContext';
import { type BalanceStatus, fetchBalanceStatus } from '@/sync/api/apiBalance';
import type { KeyedLoad } from './useKeyedLoad';
import { usePolledLoad } from './usePolledLoad';

const REFRESH_MS = 60_000;

/** The account's balance, kept current while its screen is in use. There is none while nobody is signed in. */
export function useBalanceStatus(): KeyedLoad<BalanceStatus> {
  const { credentials } = useAuth();
  return usePolledLoad(credentials && 'account', fetchBalanceStatus, { intervalMs: REFRESH_MS });
}
