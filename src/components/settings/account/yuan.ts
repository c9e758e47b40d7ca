/** Money, which accounts hold in yuan. */
import { formatNumber } from '@/text/formatNumber';
import { asJsonObject } from '@/utils/json';

export function formatYuan(amount: number): string {
  return `¥${formatNumber(amount, 2)}`;
}

/** The balance that the machine reported last, else the server's answer. Null where neither knows it. */
export function resolveSettingsBalanceYuan(
  machineSnapshot: Readonly<Record<string, unknown>> | null,
  ofServer: number | undefined,
): number | null {
  const { amount } = asJsonObject(machineSnapshot?.balance);
  return typeof amount === 'number' ? amount : (ofServer ?? null);
}
