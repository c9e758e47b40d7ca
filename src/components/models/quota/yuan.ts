/** Formats, reads and judges amounts of money. Accounts are in yuan. */
import type { MachineSnapshot } from '@/sync/store/types';
import { formatNumber } from '@/text/formatNumber';
import { asJsonObject } from '@/utils/json';

const LOW_BALANCE_YUAN = 5;

export type BalanceTone = 'critical' | 'low' | 'normal';

export function formatYuan(amount: number): string {
  return `¥${formatNumber(amount, 2)}`;
}

export function balanceTone(yuan: number): BalanceTone {
  if (yuan <= 0) return 'critical';
  return yuan <= LOW_BALANCE_YUAN ? 'low' : 'normal';
}

/**
 * Returns the balance that the machine has reported last, else the server's answer. Returns null if neither
 * knows it.
 */
export function resolveSettingsBalanceYuan(
  machineSnapshot: MachineSnapshot | null,
  ofServer: number | undefined,
): number | null {
  const { amount } = asJsonObject(machineSnapshot?.balance);
  return typeof amount === 'number' ? amount : (ofServer ?? null);
}
