import { Fragment, use, useRef } from 'react';
import { type LayoutChangeEvent, View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { questionFromCard } from '@/attention/cardQuestions';
import { cardTitle, type DecisionCard } from '@/attention/decisionCard';
import {
  emptyInlineDraft,
  type InlineChoiceDraft,
  type InlineChoiceDrafts,
  type InlineChoiceSummary,
  inlineAnswerFor,
  inlineChoiceSummary,
  inlineSummaryText,
  submitsOnTap,
  toggleInlineOption,
  toggleInlineOther,
} from '@/attention/inlineChoice';
import { useDecisionDockActions } from '@/attention/useCardActions';
import type { UserQuestionItem } from '@/attention/userQuestion';
import { Button } from '@/components/ui/Button';
import { AnswerFailure } from '@/components/ui/request/AnswerFailure';
import { AnswerRow } from '@/components/ui/request/AnswerRow';
import { dockStyles } from '@/components/ui/request/dockStyles';
import { LongRequestContext } from '@/components/ui/request/longRequest';
import { RequestOutcome } from '@/components/ui/request/RequestOutcome';
import { Text } from '@/components/ui/Text';
import { useNow } from '@/hooks/useNow';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { DecisionAttachmentList } from './DecisionAttachmentList';
import { InlineChoiceQuestion } from './InlineChoiceQuestion';
import { useInlineChoiceComposerStore } from './inlineChoiceComposerStore';

const NO_DRAFTS: InlineChoiceDrafts = new Map();

type InlineChoiceCardProps = {
  card: DecisionCard;
  /** The conversation into whose composer free answers are typed. */
  sessionId?: string;
};

/** A question card, answered in place. */
export function InlineChoiceCard({ card, sessionId }: InlineChoiceCardProps) {
  const summary = inlineChoiceSummary(card, useNow());
  const { busy, error, isLost, answer } = useDecisionDockActions();
  const drafts = useInlineChoiceComposerStore((state) => state.drafts.get(card.id) ?? NO_DRAFTS);
  const setDrafts = useInlineChoiceComposerStore((state) => state.setDrafts);
  const startAnswering = useInlineChoiceComposerStore((state) => state.startAnswering);

  const noteRequest = use(LongRequestContext);
  const isNoted = useRef(false);

  const questions = questionFromCard(card)?.questions;
  if (!questions) return summary && <SummaryLine card={card} summary={summary} />;

  const submitting = busy?.id === card.id;
  const onTap = submitsOnTap(questions);
  const ready = inlineAnswerFor(questions, drafts);
  const draftOf = ({ id }: UserQuestionItem) => drafts.get(id) ?? emptyInlineDraft();
  const submit = () => ready && void answer(card, ready);
  // A choice that could not be submitted stays picked, and would look like an answer once the error is gone.
  const isLeftOver = ready !== null && !submitting && error === null;
  const hasSend = !onTap || isLeftOver || questions.some((question) => draftOf(question).otherOpen);

  const change = ({ id }: UserQuestionItem, draft: InlineChoiceDraft) => {
    const next = new Map(drafts).set(id, draft);
    setDrafts(card.id, next);
    return next;
  };
  const pickOption = (question: UserQuestionItem, label: string) => {
    const next = change(question, toggleInlineOption(question, draftOf(question), label));
    const payload = onTap && inlineAnswerFor(questions, next);
    if (payload) void answer(card, payload);
  };
  const pickOther = (question: UserQuestionItem) => {
    if (draftOf(question).otherOpen) {
      change(question, toggleInlineOther(question, draftOf(question)));
    } else if (sessionId) {
      startAnswering(sessionId, { cardId: card.id, questionId: question.id });
    }
  };

  const noteHeight = ({ nativeEvent }: LayoutChangeEvent) => {
    if (isNoted.current || summary) return;
    isNoted.current = true;
    noteRequest?.(card.id, nativeEvent.layout.height);
  };

  return (
    <View onLayout={noteHeight} style={[dockStyles.frame, styles.card]} testID={`inline-choice-${card.id}`}>
      {questions.map((question, index) => (
        <Fragment key={question.id}>
          <InlineChoiceQuestion
            question={question}
            draft={summary ? settledDraft(summary, question.id) : draftOf(question)}
            settled={summary !== null}
            locked={summary !== null || submitting}
            busy={submitting && onTap}
            onOption={(label) => pickOption(question, label)}
            onOther={() => pickOther(question)}
          />
          {index === 0 && (
            <DecisionAttachmentList
              card={card}
              previewSessionId={sessionId}
              testID={`inline-choice-attachments-${card.id}`}
            />
          )}
        </Fragment>
      ))}
      {error !== null && (
        <AnswerRow>
          <View style={styles.words}>
            <AnswerFailure
              text={isLost ? error : t('i18nWobba.inlineChoiceFailed', { error })}
              testID={`inline-choice-error-${card.id}`}
            />
          </View>
          {ready && !summary && (
            <Button
              label={t('common.retry')}
              variant="secondary"
              size="compact"
              onPress={submit}
              testID={`inline-choice-retry-${card.id}`}
            />
          )}
        </AnswerRow>
      )}
      {summary ? (
        <SummaryLine card={card} summary={summary} />
      ) : (
        <AnswerRow>
          <Text style={[dockStyles.hint, styles.words]} testID={`inline-choice-hint-${card.id}`}>
            {t(submitting ? 'wobbaUi.submitting' : 'i18nWobba.inlineChoiceTypeHint')}
          </Text>
          {hasSend && (
            <Button
              label={t(submitting ? 'wobbaUi.submitting' : 'wobbaUi.submit')}
              size="compact"
              loading={submitting}
              disabled={ready === null}
              onPress={submit}
              testID={`inline-choice-submit-${card.id}`}
            />
          )}
        </AnswerRow>
      )}
    </View>
  );
}

function settledDraft({ picks }: InlineChoiceSummary, questionId: string): InlineChoiceDraft {
  const { selected = [], other = '' } = picks.find(({ id }) => id === questionId) ?? {};
  return { selected, other, otherOpen: other !== '' };
}

function SummaryLine({ card, summary }: { card: DecisionCard; summary: InlineChoiceSummary }) {
  const text = inlineSummaryText(summary);
  return (
    <RequestOutcome
      text={text}
      answered={summary.state === 'answered' || summary.state === 'replied'}
      accessibilityLabel={`${cardTitle(card)}，${text}`}
      numberOfLines={1}
      testID={`inline-choice-summary-${card.id}`}
      textTestID={`inline-choice-summary-text-${card.id}`}
    />
  );
}

const styles = StyleSheet.create({
  card: { gap: ui.space[5] },
  words: { flex: 1 },
});
