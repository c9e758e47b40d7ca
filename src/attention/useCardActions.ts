/** Acts on cards for one view: on each card once at a time, with the outcome kept for the view to show. */
import { useEffect, useRef, useState } from 'react';
import { type TextKey, t } from '@/text';
import { failureWords } from '@/text/failureWords';
import { lostAnswerText } from './answerFailure';
import { CARD_GONE_NOTICE_MS, isCardGoneError } from './cardProtocol';
import { type CardAnswer, type DecisionCard, isEffectivelyExpired, isLive } from './decisionCard';
import { useDecisionDockStore } from './decisionDockStore';
import { answerCard } from './decisionLoads';

export type CardAction = 'answer' | 'later' | 'refresh';
/** The card with an action under way, and which action it is. */
export type CardBusy = { id: string; what: CardAction };

/** @param handledText what the user reads of a card that was settled elsewhere */
export function useCardActionRunner(handledText: TextKey) {
  const inFlight = useRef(new Set<string>());
  const [busy, setBusy] = useState<CardBusy | null>(null);
  const [failure, setFailure] = useState<{ card: DecisionCard; text: string; isLost: boolean } | null>(null);
  /** Why a card could not be acted on. */
  const [handled, setHandled] = useState<TextKey | null>(null);
  // Once the card is settled, by whomever, an answer that failed before is of no interest.
  const isSettled = useDecisionDockStore(({ cards }) => {
    const stored = failure && storedCard(cards, failure.card);
    return !!stored && !isLive(stored);
  });
  const shown = isSettled ? null : failure;

  useEffect(() => {
    if (!handled) return;
    const timer = setTimeout(() => setHandled(null), CARD_GONE_NOTICE_MS);
    return () => clearTimeout(timer);
  }, [handled]);

  const reasonFor = (card: DecisionCard): TextKey =>
    isEffectivelyExpired(newestOf(card), Date.now()) ? 'i18nWobba.requestExpired' : handledText;

  /** Resolves to whether the action succeeded. */
  const run = async (card: DecisionCard, what: CardAction, act: () => Promise<void>): Promise<boolean> => {
    const { id } = card;
    if (inFlight.current.has(id)) return false;
    // Only an expired card can be raised anew.
    if (what !== 'refresh' && !canBeAnswered(card)) {
      setHandled(reasonFor(card));
      return false;
    }
    inFlight.current.add(id);
    setBusy({ id, what });
    setFailure(null);
    setHandled(null);
    const failed = await act().then(
      () => null,
      (reason: unknown) => ({ reason }),
    );
    if (failed && isCardGoneError(failed.reason)) setHandled(reasonFor(card));
    else if (failed) {
      const lost = what === 'answer' ? lostAnswerText(failed.reason) : null;
      setFailure({ card, text: lost ?? failureWords(failed.reason), isLost: lost !== null });
    }
    inFlight.current.delete(id);
    setBusy(null);
    return failed === null;
  };

  return {
    busy,
    error: handled ? t(handled) : (shown?.text ?? null),
    /** The agent may have got the answer, as `error` says. */
    isLost: !handled && shown?.isLost === true,
    run,
  };
}

export function useDecisionDockActions() {
  const { run, ...outcome } = useCardActionRunner('i18nWobba.cardHandled');
  const answer = (card: DecisionCard, given: CardAnswer) =>
    run(card, 'answer', () => answerCard(card, given));
  return { ...outcome, answer };
}

/** Another device may have settled it while this one was showing it. */
function canBeAnswered(card: DecisionCard): boolean {
  const current = newestOf(card);
  return current.status === 'pending' && !isEffectivelyExpired(current, Date.now());
}

function newestOf(card: DecisionCard): DecisionCard {
  return storedCard(useDecisionDockStore.getState().cards, card) ?? card;
}

function storedCard(cards: readonly DecisionCard[], card: DecisionCard): DecisionCard | undefined {
  return cards.find(({ id, sourceMachineId }) => id === card.id && sourceMachineId === card.sourceMachineId);
}
