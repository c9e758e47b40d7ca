import { useEffect, useRef, useState } from 'react';
import { t } from '@/text';
import { failureText } from '@/utils/errorText';
import { CARD_GONE_NOTICE_MS, isCardGoneError } from './cardProtocol';
import { type CardAnswer, type DecisionCard, isEffectivelyExpired } from './decisionCard';
import { useDecisionDockStore } from './decisionDockStore';
import { answerCard } from './decisionLoads';

/** Answers cards for one view: a card once at a time, with the failure kept for the view to show. */
export function useDecisionDockActions() {
  const inFlight = useRef(new Set<string>());
  const [busyId, setBusyId] = useState<string | null>(null);
  const [failure, setFailure] = useState<{ text: string; gone: boolean } | null>(null);

  useEffect(() => {
    if (!failure?.gone) return;
    const timer = setTimeout(() => setFailure(null), CARD_GONE_NOTICE_MS);
    return () => clearTimeout(timer);
  }, [failure]);

  const answer = async (card: DecisionCard, given: CardAnswer) => {
    if (inFlight.current.has(card.id)) return;
    const held = useDecisionDockStore.getState().cards.find(({ id }) => id === card.id) ?? card;
    if (held.status !== 'pending' || isEffectivelyExpired(held, Date.now())) {
      setFailure({ text: '', gone: true });
      return;
    }
    inFlight.current.add(card.id);
    setBusyId(card.id);
    setFailure(null);
    await answerCard(card, given).catch((error: unknown) =>
      setFailure({ text: failureText(error), gone: isCardGoneError(error) }),
    );
    inFlight.current.delete(card.id);
    setBusyId(null);
  };

  return { busyId, error: failure?.gone ? t('i18nWobba.cardHandled') : (failure?.text ?? null), answer };
}
