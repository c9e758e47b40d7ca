/** Shows cards one page at a time, and lets the user answer them: a question card has a page for each question. */
import { useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { useStore } from 'zustand';
import { CARD_KINDS } from '@/attention/cardKinds';
import { resolveCardQuestion } from '@/attention/cardQuestions';
import { takesTypedReply } from '@/attention/cardReplyPlan';
import type { DecisionCard } from '@/attention/decisionCard';
import {
  type DecisionPage,
  expandDecisionPages,
  pageIndexFor,
  reconcileCursor,
} from '@/attention/decisionPages';
import { counterLabel } from '@/attention/decisionViews';
import type { CardBusy } from '@/attention/useCardActions';
import { userQuestionStore } from '@/attention/userQuestionStore';
import { Button, buttonTextInset } from '@/components/ui/Button';
import { AnswerFailure } from '@/components/ui/request/AnswerFailure';
import { dockStyles } from '@/components/ui/request/dockStyles';
import { Text } from '@/components/ui/Text';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { type AnswerCard, DecisionBody } from './DecisionBody';
import { DecisionQuestionPage } from './DecisionQuestionPage';
import { PagerControls } from './PagerControls';
import { keepQuestionDrafts, NO_DRAFTS, useQuestionDraftStore } from './questionDrafts';
import { SwipeArea } from './SwipeArea';

type DecisionPagerProps = {
  cards: readonly DecisionCard[];
  busy: CardBusy | null;
  onAnswer: AnswerCard;
  /** Puts a card aside. */
  onLater?: (card: DecisionCard) => void;
  /** Lets the user answer in words, from the composer. */
  onQuote?: (card: DecisionCard) => void;
  error?: string | null;
  notice?: string | null;
};

export function DecisionPager({
  cards,
  busy,
  onAnswer,
  onLater,
  onQuote,
  error,
  notice,
}: DecisionPagerProps) {
  const liveQuestions = useStore(userQuestionStore, ({ questions }) => questions);
  const [cursor, setCursor] = useState<{ key: string | null; index: number }>({ key: null, index: 0 });
  const drafts = useQuestionDraftStore();

  const questionOf = (card: DecisionCard) => resolveCardQuestion(card, liveQuestions);
  const pages = expandDecisionPages(cards, questionOf);
  const index = reconcileCursor(pages, cursor.key, cursor.index);
  const page = pages[index];
  const go = (wanted: number) => {
    const next = Math.max(0, Math.min(wanted, pages.length - 1));
    setCursor({ key: pages[next]?.key ?? null, index: next });
  };
  const turn = (step: number) => go(index + step);

  const content = ({ card, questionIndex }: DecisionPage) => {
    const isBusy = busy?.id === card.id;
    const question = questionIndex === null ? null : questionOf(card);
    if (questionIndex === null || !question) {
      return (
        <SwipeArea onSwipe={turn}>
          <DecisionBody card={card} busy={isBusy} onAnswer={onAnswer} />
        </SwipeArea>
      );
    }
    return (
      <DecisionQuestionPage
        key={card.id}
        card={card}
        question={question}
        index={questionIndex}
        drafts={drafts.get(card.id) ?? NO_DRAFTS}
        busy={isBusy}
        onDrafts={(next) => keepQuestionDrafts(card.id, next)}
        onGo={(wanted) => go(pageIndexFor(pages, card.id, wanted))}
        onSwipe={turn}
        onAnswer={(answer) => onAnswer(card, answer)}
      />
    );
  };

  return (
    <View style={styles.container}>
      {page && (
        <View style={[styles.page, page.card.kind !== 'handoff' && dockStyles.frame]} testID="decision-pager">
          <View style={styles.header}>
            {pages.length > 1 ? (
              <PagerControls index={index} count={pages.length} onGo={go} />
            ) : (
              <Text style={dockStyles.hint}>{counterLabel(index, pages.length)}</Text>
            )}
            <Offers card={page.card} busy={busy?.id === page.card.id} onLater={onLater} onQuote={onQuote} />
          </View>
          {content(page)}
          {pages.length > 1 && (
            <View style={styles.dots}>
              {pages.map(({ key }) => (
                <View key={key} style={[styles.dot, key === page.key && styles.activeDot]} />
              ))}
            </View>
          )}
        </View>
      )}
      <AnswerFailure text={error} />
      {!!notice && <Text style={dockStyles.hint}>{notice}</Text>}
    </View>
  );
}

/** What can be done with a card other than answering it here. */
function Offers({
  card,
  busy,
  onLater,
  onQuote,
}: { card: DecisionCard; busy: boolean } & Pick<DecisionPagerProps, 'onLater' | 'onQuote'>) {
  return (
    <View style={styles.offers}>
      {onQuote && takesTypedReply(card) && (
        <Button
          label={t('i18nWobba.quoteCard')}
          accessibilityLabel={t('i18nWobba.quoteCardHint')}
          variant="ghost"
          size="compact"
          disabled={busy}
          onPress={() => onQuote(card)}
          testID={`decision-quote-${card.id}`}
        />
      )}
      {onLater && CARD_KINDS[card.kind].waits && (
        <Button
          label={t('wobbaUi.later')}
          variant="ghost"
          size="compact"
          disabled={busy}
          onPress={() => onLater(card)}
          testID={`decision-later-${card.id}`}
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  container: { gap: ui.space[2] },
  page: { gap: ui.space[3] },
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    minHeight: ui.control.compact,
  },
  // The words of the last button stand in line with what lies below.
  offers: { flexDirection: 'row', flexShrink: 1, marginRight: -buttonTextInset('compact') },
  dots: { flexDirection: 'row', justifyContent: 'center', gap: ui.space[2] },
  dot: {
    width: 6,
    height: 6,
    borderRadius: ui.radius.pill,
    // The divider's colour would be invisible on the panel.
    backgroundColor: theme.colors.overlay.glassBorder,
  },
  activeDot: { backgroundColor: theme.colors.text },
}));
