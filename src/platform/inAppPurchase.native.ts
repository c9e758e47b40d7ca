import type { Purchase } from 'expo-iap';
import { Platform } from 'react-native';
import { AsyncLock } from '@/utils/AsyncLock';
import type { InAppPurchase, StoreEvents, StorePurchase } from './inAppPurchase';

export type * from './inAppPurchase';

/** Loaded on first use, since few users ever buy, and the library needs its native half at once. */
const loadLibrary = () => import('expo-iap');

let listeners: { remove(): void }[] = [];
let connected: StoreEvents | null = null;
/** The end of one connection would otherwise overtake the beginning of the next. */
const turns = new AsyncLock();

const appStore: InAppPurchase = {
  async connect(productIds, events) {
    connected = events;
    const library = await loadLibrary();
    await turns.inLock(async () => {
      if (connected !== events) throw new Error('The screen was left meanwhile');
      stopListening();
      listeners = [
        library.purchaseUpdatedListener((purchase) => events.purchased(asStorePurchase(purchase))),
        library.purchaseErrorListener(events.failed),
      ];
      await library.initConnection();
    });
    const products = await library.fetchProducts({ skus: [...productIds], type: 'in-app' });
    return new Map(products?.map(({ id, displayPrice }) => [id, displayPrice]));
  },

  disconnect: (events) =>
    turns.inLock(async () => {
      if (connected !== events) return;
      connected = null;
      stopListening();
      await (await loadLibrary()).endConnection();
    }),

  async request(productId, accountToken) {
    const { requestPurchase } = await loadLibrary();
    const apple = {
      sku: productId,
      appAccountToken: accountToken,
      andDangerouslyFinishTransactionAutomatically: false,
    };
    await requestPurchase({ request: { apple }, type: 'in-app' });
  },

  async purchases() {
    const { getAvailablePurchases } = await loadLibrary();
    return (await getAvailablePurchases({ onlyIncludeActiveItemsIOS: false })).map(asStorePurchase);
  },
};

export const inAppPurchase: InAppPurchase | null = Platform.OS === 'ios' ? appStore : null;

function stopListening(): void {
  for (const listener of listeners.splice(0)) listener.remove();
}

function asStorePurchase(purchase: Purchase): StorePurchase {
  const { productId, purchaseState, purchaseToken } = purchase;
  return {
    productId,
    purchaseState,
    purchaseToken,
    finish: async () => (await loadLibrary()).finishTransaction({ purchase, isConsumable: true }),
  };
}
