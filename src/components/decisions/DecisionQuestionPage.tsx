/** One question of a question card. */
import { View } from 'react-native';
import { CARD_KINDS } from '@/attention/cardKinds';
import {
  answeredCount,
  cardAnswerFor,
  nextUnansweredIndex,
  shouldAutoAdvance,
} from '@/attention/cardQuestions';
import type { CardAnswer, DecisionCard } from '@/attention/decisionCard';
import {
  emptyDraft,
  questionCountdownText,
  type UserQuestion,
  type UserQuestionDraft,
  type UserQuestionDrafts,
} from '@/attention/userQuestion';
import { userQuestionStore } from '@/attention/userQuestionStore';
import { dockStyles } from '@/components/ui/request/dockStyles';
import { Text } from '@/components/ui/Text';
import { useNow } from '@/hooks/useNow';
import { t } from '@/text';
import { DecisionAttachmentList } from './DecisionAttachmentList';
import { DecisionWorkItemTag } from './DecisionWorkItemTag';
import { OrdinaryDecisionItemView } from './OrdinaryDecisionItemView';
import { QuestionAnswers } from './QuestionAnswers';
import { SourceLine } from './SourceLine';
import { SwipeArea } from './SwipeArea';
import { useAutoAdvance } from './useAutoAdvance';
import { useHoldOnTouch } from './useHoldOnTouch';

type DecisionQuestionPageProps = {
  card: DecisionCard;
  question: UserQuestion;
  index: number;
  drafts: UserQuestionDrafts;
  busy: boolean;
  onDrafts: (drafts: UserQuestionDrafts) => void;
  /** Shows another question of the card. */
  onGo: (index: number) => void;
  onSwipe: (step: 1 | -1) => void;
  onAnswer: (answer: CardAnswer) => void;
};

export function DecisionQuestionPage({
  card,
  question,
  index,
  drafts,
  busy,
  onDrafts,
  onGo,
  onSwipe,
  onAnswer,
}: DecisionQuestionPageProps) {
  const now = useNow(1000);
  const advance = useAutoAdvance(onGo);
  const hold = useHoldOnTouch();
  const { questions } = question;
  const item = questions[index];
  if (!item) return null;

  const total = questions.length;
  const answered = answeredCount(questions, drafts);
  const draft = drafts.get(item.id) ?? emptyDraft();

  const change = (next: UserQuestionDraft, byOption: boolean) => {
    // Only a question that the machine still lists has a time to extend.
    if (userQuestionStore.getState().questions.some(({ id }) => id === question.id)) hold(question);
    const changed = new Map(drafts).set(item.id, next);
    onDrafts(changed);
    const open =
      byOption && shouldAutoAdvance(item, draft, next) && nextUnansweredIndex(questions, changed, index);
    if (typeof open === 'number') advance(open);
  };
  const submit = () => {
    const answer = cardAnswerFor(questions, drafts);
    if (answer) onAnswer(answer);
  };

  return (
    <>
      <SwipeArea onSwipe={onSwipe}>
        <View style={dockStyles.body}>
          <DecisionWorkItemTag card={card} />
          <SourceLine card={card} />
          {total > 1 && (
            <Text style={dockStyles.hint}>
              {t('i18nWobba.questionProgress', { index: index + 1, total, answered })}
            </Text>
          )}
          <OrdinaryDecisionItemView key={item.id} item={item} draft={draft} busy={busy} onChange={change} />
          {index === 0 && <DecisionAttachmentList card={card} />}
          <Text style={dockStyles.hint}>{questionCountdownText(question, now)}</Text>
        </View>
      </SwipeArea>
      <QuestionAnswers
        index={index}
        total={total}
        answered={answered}
        busy={busy}
        sendLabel={
          answered < total && total > 1
            ? t('i18nWobba.submitProgress', { answered, total })
            : t('wobbaUi.submit')
        }
        onDismiss={() => onAnswer({ choiceIds: [CARD_KINDS.question.refusal], note: null })}
        onNext={() => onGo(index + 1)}
        onSend={submit}
        testIDs={{
          dismiss: 'decision-answer-dismiss',
          next: 'decision-next-question',
          send: 'decision-submit',
        }}
      />
    </>
  );
}
