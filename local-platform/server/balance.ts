/** What each account can spend, and its payments. */
import type { RecordStore } from '../contract';
import { accountData } from './accounts';
import { Refusal } from './http';

type Money = { balanceYuan: number; totalTopUp: number; totalUsed: number };
type Payment = { userId: string; amountYuan: number; arrivesAt: number };

const AT_FIRST: Money = { balanceYuan: 212.5, totalTopUp: 250, totalUsed: 37.5 };

/** Editions in which nothing costs money. */
const FREE_EDITIONS = ['tulv', 'grell', 'vessu'];

export const takesPayments = (edition = '') => !FREE_EDITIONS.includes(edition);

export type Balance = ReturnType<typeof openBalance>;

export function openBalance(store: RecordStore) {
  const key = (userId: string) => `${accountData(userId)}balance`;
  const paymentKey = (id: string) => `server/payment/${id}`;

  /** Computed from the payments that have arrived by now, so that nothing has to run at the moment when one arrives. */
  const of = (userId: string): Money => {
    const { balanceYuan, totalTopUp, totalUsed } = store.get<Money>(key(userId)) ?? AT_FIRST;
    const paid = store
      .entries<Payment>('server/payment/')
      .filter(([, payment]) => payment.userId === userId && payment.arrivesAt <= Date.now())
      .reduce((sum, [, { amountYuan }]) => sum + amountYuan, 0);
    return { balanceYuan: cents(balanceYuan + paid), totalTopUp: cents(totalTopUp + paid), totalUsed };
  };

  return {
    of,

    payment: (id: string) => store.get<Payment>(paymentKey(id)),

    /** Counts each payment once, however often it is confirmed. Returns whether this was the first time. */
    pay(id: string, userId: string, amountYuan: number, arrivesAt = Date.now()): boolean {
      if (store.get(paymentKey(id))) return false;
      store.set(paymentKey(id), { userId, amountYuan, arrivesAt });
      return true;
    },

    /** Returns the remaining balance. */
    charge(userId: string, amountYuan: number): number {
      const left = cents(of(userId).balanceYuan - amountYuan);
      if (left < 0) {
        throw new Refusal(402, { error: 'The balance does not cover this.', code: 'InsufficientBalance' });
      }
      const { balanceYuan, totalTopUp, totalUsed } = store.get<Money>(key(userId)) ?? AT_FIRST;
      store.set(key(userId), {
        balanceYuan: cents(balanceYuan - amountYuan),
        totalTopUp,
        totalUsed: cents(totalUsed + amountYuan),
      });
      return left;
    },
  };
}

export function cents(amount: number): number {
  return Math.round(amount * 100) / 100;
}
