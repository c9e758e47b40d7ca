/** What the lists of waiting and of earlier cards say of each. */
import { t } from '@/text';
import type { DecisionCard } from './decisionCard';
import { primaryActionFor } from './decisionViews';

/** @param refreshing whether the machine is just raising the card again */
export function pendingRowLabel(card: DecisionCard, now: number, refreshing: boolean): string {
  switch (primaryActionFor(card, now)) {
    case 'refresh':
      return t(refreshing ? 'i18nWobba.restarting' : 'i18nWobba.expiredRestart');
    case 'awaiting-expiry':
      return t('i18nWobba.expired');
    case 'secure-input':
    case 'answer':
      return t('i18nWobba.answer');
  }
}

export function retiredRowLabel({ status, endedByContinuation }: DecisionCard): string {
  if (status === 'answered') return t('i18nLive.handledHistory');
  if (status === 'withdrawn') return t('i18nLive.withdrawnHistory');
  if (status === 'invalidated') return t('i18nLive.cancelledHistory');
  return t(endedByContinuation ? 'i18nLive.interruptedHistory' : 'i18nLive.expiredHistory');
}
