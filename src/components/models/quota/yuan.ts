/** Formats and reads amounts of money. Accounts are in yuan. */
import type { MachineSnapshot } from '@/sync/store/types';
import { formatNumber } from '@/text/formatNumber';
import { asJsonObject } from '@/utils/json';

export function formatYuan(amount: number): string {
  return `¥${formatNumber(amount, 2)}`;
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
