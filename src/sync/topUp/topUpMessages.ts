/** The messages for the buyer of credit. */
import { t } from '@/text';
import { formatNumber } from '@/text/formatNumber';
import type { PurchaseErrorClass, TopUpOutcome } from './topUp';

/**
 * What the buyer is told last about a purchase or a restore. A settlement wraps the outcome of a
 * purchase that the store has already reported, while the last two kinds describe a request that
 * broke off: purchaseError where the error carried a string code, startFailed where it did not.
 */
export type TopUpNotice =
  | { kind: 'settlement'; outcome: TopUpOutcome }
  /** There was nothing to restore. */
  | { kind: 'empty' }
  | { kind: 'startFailed' }
  | { kind: 'purchaseError'; error: PurchaseErrorClass };

/** Null where there is nothing to say, as after the buyer's own cancellation. */
export function topUpMessage(notice: TopUpNotice): string | null {
  // There is no default branch, so under strict null checks a kind added to the union without a
  // case here fails to compile.
  switch (notice.kind) {
    case 'settlement':
      return settleMessage(notice.outcome);
    case 'empty':
      return t('i18nSettings.noPendingPurchasesToRestore');
    case 'startFailed':
      return t('i18nSettings.couldNotStartThePurchaseConnectionAndTryAgain');
    case 'purchaseError':
      return purchaseErrorMessage(notice.error);
  }
}

function purchaseErrorMessage(error: PurchaseErrorClass): string | null {
  switch (error) {
    case 'cancelled':
      return null;
    case 'pending':
      return t('i18nSettings.purchasePending');
    case 'network':
      return t('i18nSettings.purchaseNetwork');
    case 'unavailable':
      return t('i18nSettings.purchaseUnavailable');
    case 'failed':
      return t('i18nSettings.purchaseFailed');
  }
}

/**
 * Rejection codes that share one text about the wrong account. Any other code falls through to the
 * general text, which carries the outcome's own message.
 */
const OTHER_ACCOUNT: ReadonlySet<string> = new Set(['account_mismatch', 'owned_by_other_account']);

function settleMessage(outcome: TopUpOutcome): string | null {
  switch (outcome.kind) {
    case 'ignored':
      return null;
    case 'pending':
      return t('i18nSettings.purchasePending');
    case 'retry':
      return t('i18nSettings.creditRetry');
    case 'rejected':
      return OTHER_ACCOUNT.has(outcome.code)
        ? t('i18nSettings.creditWrongAccount')
        : t('i18nSettings.creditRejected', { message: outcome.message });
    case 'credited': {
      const { creditedYuan, balanceYuan, alreadyCredited } = outcome.result;
      const balance = formatNumber(balanceYuan, 2);
      // The order matters: a result that is both finishPending and alreadyCredited gets the text
      // about finishing. The credited amount appears in the last text alone; the two before it
      // name just the balance.
      if (outcome.finishPending) return t('i18nSettings.creditFinishPending', { balance });
      if (alreadyCredited) return t('i18nSettings.creditAlready', { balance });
      return t('i18nSettings.creditSuccess', { amount: formatNumber(creditedYuan, 2), balance });
    }
  }
}
