/**
 * What becomes of a purchase of credit. The store's transaction is finished only once the server has credited it, or has
 * refused it for good: until then the store reports it again, so that no payment is lost.
 */
import type { StorePurchase } from '@/platform/inAppPurchase';
import { errorText } from '@/utils/errorText';
import { AppleIapRejectedError, submitAppleTransaction, type TopUpCreditResult } from '../api/apiAppleIap';
import { captureAccount } from '../server/captureAccount';

export const TOPUP_TIERS = [50, 100, 200, 500, 1000].map((yuan) => ({
  productId: `com.norvo.desktop.topup.cny${yuan}`,
  yuan,
}));

export const TOPUP_PRODUCT_IDS: readonly string[] = TOPUP_TIERS.map(({ productId }) => productId);

export type TopUpOutcome =
  /** Something else was bought. */
  | { kind: 'ignored' }
  | { kind: 'pending' }
  /** The store keeps the transaction, and a later recovery settles it. */
  | { kind: 'retry'; message: string }
  | { kind: 'rejected'; code: string; message: string; finished: boolean }
  | { kind: 'credited'; result: TopUpCreditResult; finishPending: boolean };

/** No other account and no later time changes these refusals. */
const FINAL_REFUSALS: ReadonlySet<string> = new Set(['revoked', 'not_consumable', 'unknown_product']);

/**
 * By transaction: those under way, and those that are done. The store may report a purchase while the recovery finds
 * it too; a second submission would show the buyer that the credit is an old one. Another account submits its own.
 */
const settlements = new Map<string, { outcome: Promise<TopUpOutcome>; isSameAccount: () => boolean }>();

export async function settlePurchase(purchase: StorePurchase): Promise<TopUpOutcome> {
  const { productId, purchaseState, purchaseToken } = purchase;
  if (!TOPUP_PRODUCT_IDS.includes(productId)) return { kind: 'ignored' };
  if (purchaseState === 'pending') return { kind: 'pending' };
  if (!purchaseToken) return { kind: 'retry', message: 'The purchase has no receipt' };

  const earlier = settlements.get(purchaseToken);
  if (earlier?.isSameAccount()) return earlier.outcome;
  const settlement = { outcome: creditAndFinish(purchase, purchaseToken), isSameAccount: captureAccount() };
  settlements.set(purchaseToken, settlement);
  const outcome = await settlement.outcome;
  const isOver = outcome.kind === 'credited' && !outcome.finishPending;
  if (!isOver && settlements.get(purchaseToken) === settlement) settlements.delete(purchaseToken);
  return outcome;
}

async function creditAndFinish(purchase: StorePurchase, signedTransaction: string): Promise<TopUpOutcome> {
  try {
    const result = await submitAppleTransaction(signedTransaction);
    return { kind: 'credited', result, finishPending: !(await isFinished(purchase)) };
  } catch (error) {
    if (!(error instanceof AppleIapRejectedError)) return { kind: 'retry', message: errorText(error) };
    const { code, message } = error;
    return {
      kind: 'rejected',
      code,
      message,
      finished: FINAL_REFUSALS.has(code) && (await isFinished(purchase)),
    };
  }
}

/** A transaction that can't be finished now is reported again later. */
function isFinished(purchase: StorePurchase): Promise<boolean> {
  return purchase.finish().then(
    () => true,
    () => false,
  );
}

/** Settles the purchases one after another, in the order of the list. */
export async function recoverUnfinishedTopUps(purchases: readonly StorePurchase[]): Promise<TopUpOutcome[]> {
  const outcomes: TopUpOutcome[] = [];
  for (const purchase of purchases) {
    if (TOPUP_PRODUCT_IDS.includes(purchase.productId)) outcomes.push(await settlePurchase(purchase));
  }
  return outcomes;
}

export type PurchaseErrorClass = 'cancelled' | 'pending' | 'network' | 'unavailable' | 'failed';

const ERROR_CLASSES: ReadonlyMap<unknown, PurchaseErrorClass> = new Map([
  ['user-cancelled', 'cancelled'],
  ['deferred-payment', 'pending'],
  ['pending', 'pending'],
  ['network-error', 'network'],
  ['service-timeout', 'network'],
  ['remote-error', 'network'],
  ['iap-not-available', 'unavailable'],
  ['billing-unavailable', 'unavailable'],
  ['item-unavailable', 'unavailable'],
  ['sku-not-found', 'unavailable'],
]);

/** Classifies the store's error by its code. */
export function classifyPurchaseError(code: unknown): PurchaseErrorClass {
  return ERROR_CLASSES.get(code) ?? 'failed';
}
