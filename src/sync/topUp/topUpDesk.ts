/** Buys credit from the platform's store, for as long as its screen is open. */
import { createStore } from 'zustand';
import type { InAppPurchase, StoreEvents, StorePurchase } from '@/platform/inAppPurchase';
import { clientEvents, describeError, trackEvent } from '@/track/tracking';
import { randomUUID } from '@/utils/randomUUID';
import { balanceNews } from '../account/balanceNews';
import { fetchAppleAccountToken } from '../api/apiAppleIap';
import { captureAccount } from '../server/captureAccount';
import { classifyPurchaseError, recoverUnfinishedTopUps, settlePurchase, TOPUP_PRODUCT_IDS } from './topUp';
import type { TopUpNotice } from './topUpMessages';

export type TopUpState = {
  /** In the buyer's currency, by product id. Empty until the store has sent them. */
  prices: ReadonlyMap<string, string>;
  /** The product that is being bought, until the purchase is settled. */
  buying: string | null;
  restoring: boolean;
  notice: TopUpNotice | null;
};

export type TopUpDesk = ReturnType<typeof createTopUpDesk>;

export function createTopUpDesk(appStore: InAppPurchase) {
  const state = createStore<TopUpState>(() => ({
    prices: new Map(),
    buying: null,
    restoring: false,
    notice: null,
  }));
  const visit = randomUUID();
  let connection: Promise<void> | null = null;
  let accountToken: { value: string; isCurrent: () => boolean } | null = null;
  let requested: string | null = null;
  const settling: string[] = [];

  const track = (step: string, value: string, failure?: unknown) =>
    trackEvent({
      name: `topup.${step}`,
      ...(failure !== undefined && { error: describeError(failure) }),
      props: { visit, value },
    });
  const showProgress = () => state.setState({ buying: requested ?? settling[0] ?? null });

  /** A failed connection is tried again by whatever needs it next. */
  const connect = () => {
    connection ??= appStore.connect(TOPUP_PRODUCT_IDS, events).then(
      (prices) => state.setState({ prices }),
      (error) => {
        connection = null;
        throw error;
      },
    );
    return connection;
  };

  /** The store reports a purchase at any time: during the request, after it, or days later. */
  async function purchased(purchase: StorePurchase): Promise<void> {
    const { productId } = purchase;
    if (!TOPUP_PRODUCT_IDS.includes(productId)) return;
    settling.push(productId);
    showProgress();
    const isSameAccount = captureAccount();
    const outcome = await settlePurchase(purchase);
    settling.splice(settling.indexOf(productId), 1);
    track(`settled_${outcome.kind}`, tierOf(productId));
    // The notice names the balance.
    if (isSameAccount()) state.setState({ notice: { kind: 'settlement', outcome } });
    showProgress();
    if (outcome.kind === 'credited') balanceNews.emit();
  }

  /** During a request, its own rejection reports the same. */
  function failed(error: unknown): void {
    if (requested === null) state.setState({ notice: failureNotice(error) });
  }

  const events: StoreEvents = { purchased, failed };

  async function recover({ isRequested }: { isRequested: boolean }): Promise<void> {
    await connect();
    const isSameAccount = captureAccount();
    const outcomes = await recoverUnfinishedTopUps(await appStore.purchases());
    const hasCredited = outcomes.some(({ kind }) => kind === 'credited');
    if (isSameAccount() && (hasCredited || isRequested)) {
      const outcome = outcomes.at(-1);
      state.setState({ notice: outcome ? { kind: 'settlement', outcome } : { kind: 'empty' } });
    }
    if (hasCredited) balanceNews.emit();
  }

  return {
    state,

    /** Also settles what was left unfinished earlier, which shows a notice only when it brought credit. */
    open(): void {
      // A buyer who misses a payment can restore it, and then sees the failure.
      recover({ isRequested: false }).catch(() => {});
    },

    close(): void {
      if (connection) appStore.disconnect(events).catch(() => {});
      connection = null;
    },

    async buy(productId: string): Promise<void> {
      if (state.getState().buying !== null) return;
      requested = productId;
      state.setState({ notice: null });
      showProgress();
      track('buy_tap', tierOf(productId));
      try {
        await connect();
        // With the token of an account that has signed out, the buyer would pay for that one.
        if (!accountToken?.isCurrent()) {
          const isCurrent = captureAccount();
          accountToken = { value: await fetchAppleAccountToken(), isCurrent };
        }
        await appStore.request(productId, accountToken.value);
      } catch (error) {
        track('buy_failed', tierOf(productId), error);
        void clientEvents.flush();
        state.setState({ notice: failureNotice(error) });
      }
      requested = null;
      showProgress();
    },

    async restore(): Promise<void> {
      state.setState({ restoring: true });
      try {
        await recover({ isRequested: true });
      } catch {
        state.setState({ notice: { kind: 'purchaseError', error: 'network' } });
      }
      state.setState({ restoring: false });
    },
  };
}

/** Only the store's own errors have such a code; a deadline's has a number. */
function failureNotice(error: unknown): TopUpNotice {
  const code = error instanceof Object && 'code' in error ? error.code : undefined;
  if (typeof code !== 'string') return { kind: 'startFailed' };
  return { kind: 'purchaseError', error: classifyPurchaseError(code) };
}

function tierOf(productId: string): string {
  return productId.slice(productId.lastIndexOf('.') + 1);
}
