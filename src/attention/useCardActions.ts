/** Acts on cards for one view: on each card once at a time, with the outcome kept for the view to show. */
import { useEffect, useRef, useState } from 'react';
import { type TextKey, t } from '@/text';
import { failureWords } from '@/text/failureWords';
import { CARD_GONE_NOTICE_MS, isCardGoneError } from './cardProtocol';
import { type CardAnswer, type DecisionCard, isEffectivelyExpired } from './decisionCard';
import { useDecisionDockStore } from './decisionDockStore';
import { answerCard } from './decisionLoads';

export type CardAction = 'answer' | 'later' | 'refresh';
/** The card with an action under way, and which action it is. */
export type CardBusy = { id: string; what: CardAction };

/** @param handledText what the user reads of a card that was settled elsewhere */
export function useCardActionRunner(handledText: TextKey) {
  const inFlight = useRef(new Set<string>());
  const [busy, setBusy] = useState<CardBusy | null>(null);
  const [error, setError] = useState<string | null>(null);
  const [handled, setHandled] = useState(false);

  useEffect(() => {
    if (!handled) return;
    const timer = setTimeout(() => setHandled(false), CARD_GONE_NOTICE_MS);
    return () => clearTimeout(timer);
  }, [handled]);

  /** Resolves to whether the action succeeded. */
  const run = async (card: DecisionCard, what: CardAction, act: () => Promise<void>): Promise<boolean> => {
    const { id } = card;
    if (inFlight.current.has(id)) return false;
    // Only an expired card can be raised anew.
    if (what !== 'refresh' && !canBeAnswered(card)) {
      setHandled(true);
      return false;
    }
    inFlight.current.add(id);
    setBusy({ id, what });
    setError(null);
    setHandled(false);
    const failure = await act().then(
      () => null,
      (reason: unknown) => ({ text: failureWords(reason), gone: isCardGoneError(reason) }),
    );
    if (failure?.gone) setHandled(true);
    else if (failure) setError(failure.text);
    inFlight.current.delete(id);
    setBusy(null);
    return failure === null;
  };

  return { busy, error: handled ? t(handledText) : error, run };
}

export function useDecisionDockActions() {
  const { busy, error, run } = useCardActionRunner('i18nWobba.cardHandled');
  const answer = (card: DecisionCard, given: CardAnswer) =>
    run(card, 'answer', () => answerCard(card, given));
  return { busy, error, answer };
}

/** Another device may have settled it while this one was showing it. */
function canBeAnswered(card: DecisionCard): boolean {
  const { cards } = useDecisionDockStore.getState();
  const stored = cards.find(
    ({ id, sourceMachineId }) => id === card.id && sourceMachineId === card.sourceMachineId,
  );
  const { status } = stored ?? card;
  return status === 'pending' && !isEffectivelyExpired(stored ?? card, Date.now());
}
