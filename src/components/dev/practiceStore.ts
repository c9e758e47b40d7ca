/** Stands in for the App Store: sells at once, and whatever else a store may do is chosen beforehand. */
import { encodeBase64 } from '@/encryption/base64';
import type { InAppPurchase, StoreEvents, StorePurchase } from '@/platform/inAppPurchase';

export type PracticeBuyer = 'pays' | 'cancels' | 'asks a parent' | 'is offline';

const STORE_ERRORS = { cancels: 'user-cancelled', 'is offline': 'network-error' } as const;

export type PracticeStore = ReturnType<typeof createPracticeStore>;

export function createPracticeStore() {
  let events: StoreEvents | null = null;
  let transactions = 0;
  const unfinished = new Map<string, StorePurchase>();

  const sell = (productId: string, appAccountToken: string, fields: object = {}): StorePurchase => {
    transactions += 1;
    const transactionId = `practice-${Date.now()}-${transactions}`;
    const purchase: StorePurchase = {
      productId,
      purchaseState: 'purchased',
      purchaseToken: signed({ transactionId, productId, appAccountToken, ...fields }),
      async finish() {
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
      return new Map(productIds.map((id) => [id, `¥ ${id.replace(/\D+/g, '')}`]));
    },
    async disconnect(listeners) {
      if (events === listeners) events = null;
    },
    async request(productId, accountToken) {
      const { buyer } = practice;
      if (buyer === 'cancels' || buyer === 'is offline') {
        const error = Object.assign(new Error(`The buyer ${buyer}`), { code: STORE_ERRORS[buyer] });
        events?.failed(error);
        throw error;
      }
      const purchase = sell(productId, accountToken);
      events?.purchased(buyer === 'pays' ? purchase : { ...purchase, purchaseState: 'pending' });
    },
    purchases: async () => [...unfinished.values()],
  };

  const practice = {
    appStore,
    buyer: 'pays' as PracticeBuyer,
    /** Whether the store lets a transaction be finished. */
    finishes: true,
    /** A purchase of an earlier day, which the store has kept. */
    sell,
    report: (purchase: StorePurchase) => events?.purchased(purchase),
    unfinished: () => unfinished.size,
  };
  return practice;
}

/** In the form of a signed transaction. Nobody has signed it, which only the local platform accepts. */
function signed(transaction: object): string {
  return `practice.${encodeBase64(new TextEncoder().encode(JSON.stringify(transaction)), 'base64url')}.practice`;
}
