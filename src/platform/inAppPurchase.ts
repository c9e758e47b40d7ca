/** What can be bought inside the app, through the store of the platform. Only iOS has one that sells credit. */

export type StorePurchase = {
  readonly productId: string;
  /** "pending" while somebody else has to approve it. */
  readonly purchaseState: string;
  /** The transaction as the store signed it. */
  readonly purchaseToken?: string | null;
  /** Completes the purchase, which the store reports again until then. */
  finish(): Promise<void>;
};

export type StoreEvents = {
  purchased(purchase: StorePurchase): void;
  failed(error: unknown): void;
};

/** Its errors carry the store's `code`. */
export type InAppPurchase = {
  /** Must be called first. Resolves to the prices by product id, as texts in the buyer's currency. */
  connect(productIds: readonly string[], events: StoreEvents): Promise<ReadonlyMap<string, string>>;
  /** Does nothing once another screen has connected with events of its own. */
  disconnect(events: StoreEvents): Promise<void>;
  /** Settles once the store's own dialog is closed. The purchase itself is reported by `purchased`. */
  request(productId: string, accountToken: string): Promise<void>;
  /** All open purchases, including those that an earlier run of the app has left unfinished. */
  purchases(): Promise<StorePurchase[]>;
};

export const inAppPurchase: InAppPurchase | null = null;
