/** Simulates the App Store. It completes purchases at once, and everything else can be configured. */
import { encodeBase64 } from '@/encryption/base64';
import type { InAppPurchase, StoreEvents, StorePurchase } from '@/platform/inAppPurchase';

export type PracticeBuyer = 'pays' | 'cancels' | 'asks a parent' | 'is offline';

/**
 * The keys are the buyers whose request fails, and the values are the codes on the error that the
 * app receives.
 */
const STORE_ERRORS = { cancels: 'user-cancelled', 'is offline': 'network-error' } as const;

export type PracticeStore = ReturnType<typeof createPracticeStore>;

export function createPracticeStore() {
  let events: StoreEvents | null = null;
  let transactions = 0;
  // Purchases stay here from the sale until `finish` succeeds, and `purchases` returns them again
  // until then.
  const unfinished = new Map<string, StorePurchase>();

  const sell = (productId: string, appAccountToken: string, fields: object = {}): StorePurchase => {
    transactions += 1;
    // The counter keeps two sales in the same millisecond apart.
    const transactionId = `practice-${Date.now()}-${transactions}`;
    const purchase: StorePurchase = {
      productId,
      purchaseState: 'purchased',
      purchaseToken: signed({ transactionId, productId, appAccountToken, ...fields }),
      async finish() {
        // `practice` is read when finishing, so the switch also affects purchases sold earlier. If
        // this throws, the purchase stays unfinished and can be finished later.
        if (!practice.finishes) throw new Error('The store is busy');
        unfinished.delete(transactionId);
      },
    };
    unfinished.set(transactionId, purchase);
    return purchase;
  };

  const appStore: InAppPurchase = {
    async connect(productIds, listeners) {
      events = listeners;
      // The price is made of the digits in the id: `credits_500` costs "¥ 500".
      return new Map(productIds.map((id) => [id, `¥ ${id.replace(/\D+/g, '')}`]));
    },
    async disconnect(listeners) {
      // A late disconnect with older listeners must not silence those that have connected since.
      if (events === listeners) events = null;
    },
    async request(productId, accountToken) {
      const { buyer } = practice;
      if (buyer === 'cancels' || buyer === 'is offline') {
        const error = Object.assign(new Error(`The buyer ${buyer}`), { code: STORE_ERRORS[buyer] });
        // A failure is reported twice, to the listeners and by the rejected request.
        events?.failed(error);
        throw error;
      }
      const purchase = sell(productId, accountToken);
      // Waiting for a parent is reported with a copy marked as pending. The kept entry remains
      // purchased, so `purchases` returns it as paid.
      events?.purchased(buyer === 'pays' ? purchase : { ...purchase, purchaseState: 'pending' });
    },
    purchases: async () => [...unfinished.values()],
  };

  const practice = {
    appStore,
    buyer: 'pays' as PracticeBuyer,
    /** Whether finishing a transaction succeeds. */
    finishes: true,
    /** Adds an earlier purchase that the store still keeps. */
    sell,
    report: (purchase: StorePurchase) => events?.purchased(purchase),
    unfinished: () => unfinished.size,
  };
  return practice;
}

/** Has the format of a signed transaction, but no valid signature. Only the local platform accepts it. */
function signed(transaction: object): string {
  return `practice.${encodeBase64(new TextEncoder().encode(JSON.stringify(transaction)), 'base64url')}.practice`;
}
