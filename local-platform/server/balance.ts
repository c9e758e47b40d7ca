/** What an account can spend. */
import type { RecordStore } from '../contract';
import { accountData } from './accounts';
import { Refusal } from './http';

type Money = { balanceYuan: number; totalTopUp: number; totalUsed: number };

const AT_FIRST: Money = { balanceYuan: 212.5, totalTopUp: 250, totalUsed: 37.5 };

export type Balance = ReturnType<typeof openBalance>;

export function openBalance(store: RecordStore) {
  const key = (userId: string) => `${accountData(userId)}balance`;
  const of = (userId: string) => store.get<Money>(key(userId)) ?? AT_FIRST;
  return {
    of,

    /** Gives what is left. */
    charge(userId: string, amountYuan: number): number {
      const { balanceYuan, totalTopUp, totalUsed } = of(userId);
      const left = cents(balanceYuan - amountYuan);
      if (left < 0) {
        throw new Refusal(402, { error: 'The balance does not cover this.', code: 'InsufficientBalance' });
      }
      store.set(key(userId), { balanceYuan: left, totalTopUp, totalUsed: cents(totalUsed + amountYuan) });
      return left;
    },
  };
}

export function cents(amount: number): number {
  return Math.round(amount * 100) / 100;
}
