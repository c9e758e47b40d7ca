/** The form for a question that comes without a decision card. */
import { type ReactNode, useEffect, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { answerFailureText } from '@/attention/answerFailure';
import { isRequestGoneError } from '@/attention/cardProtocol';
import { answeredCount, nextUnansweredIndex, shouldAutoAdvance } from '@/attention/cardQuestions';
import {
  emptyDraft,
  questionCountdownText,
  type UserQuestion,
  type UserQuestionDraft,
} from '@/attention/userQuestion';
import {
  answerUserQuestion,
  dismissUserQuestion,
  dropHandledQuestion,
} from '@/attention/userQuestionOperations';
import { userQuestionStore } from '@/attention/userQuestionStore';
import { AnswerFailure } from '@/components/ui/request/AnswerFailure';
import { dockStyles } from '@/components/ui/request/dockStyles';
import { RequestOutcome } from '@/components/ui/request/RequestOutcome';
import { Text } from '@/components/ui/Text';
import { useNow } from '@/hooks/useNow';
import { t } from '@/text';
import { hasPassedFor } from '@/utils/otherClocks';
import { OrdinaryDecisionItemView } from './OrdinaryDecisionItemView';
import { PagerControls } from './PagerControls';
import { QuestionAnswers } from './QuestionAnswers';
import {
  keepAnswerFailure,
  keepQuestionDrafts,
  NO_DRAFTS,
  useAnswerFailureStore,
  useQuestionDraftStore,
} from './questionDrafts';
import { useAutoAdvance } from './useAutoAdvance';
import { useDropHandled } from './useDropHandled';
import { useHoldOnTouch } from './useHoldOnTouch';

type UserQuestionCardProps = {
  question: UserQuestion;
  /** Another way to answer, below the form. */
  children?: ReactNode;
};

/** Leaves the user a moment to read that the time is over. */
const PRUNE_AFTER_MS = 250;

export function UserQuestionCard(props: UserQuestionCardProps) {
  return <QuestionForm key={props.question.id} {...props} />;
}

function QuestionForm({ question, children }: UserQuestionCardProps) {
  const drafts = useQuestionDraftStore((all) => all.get(question.id)) ?? NO_DRAFTS;
  const [page, setPage] = useState(0);
  const [busy, setBusy] = useState(false);
  const [isHandled, setIsHandled] = useState(false);
  const failure = useAnswerFailureStore((failures) => failures.get(question.id));
  const advance = useAutoAdvance(setPage);
  const hold = useHoldOnTouch();
  const now = useNow(1000);
  const { questions, machineId, deadlineAt } = question;
  const isOver = hasPassedFor(machineId, deadlineAt + PRUNE_AFTER_MS, now);
  useEffect(() => {
    if (isOver) userQuestionStore.getState().prune(Date.now());
  }, [isOver]);

  useDropHandled(isHandled, () => dropHandledQuestion(question.id));

  const index = Math.min(page, questions.length - 1);
  const item = questions[index];
  if (!item) return null;
  const draft = drafts.get(item.id) ?? emptyDraft();
  const answered = answeredCount(questions, drafts);

  const change = (next: UserQuestionDraft, byOption: boolean) => {
    hold(question);
    const changed = new Map(drafts).set(item.id, next);
    keepQuestionDrafts(question.id, changed);
    const open =
      byOption && shouldAutoAdvance(item, draft, next) && nextUnansweredIndex(questions, changed, index);
    if (typeof open === 'number') advance(open);
  };
  const submit = async (answer: Promise<void>) => {
    keepAnswerFailure(question.id, null);
    setBusy(true);
    try {
      await answer;
    } catch (error) {
      if (isRequestGoneError(error)) setIsHandled(true);
      else keepAnswerFailure(question.id, answerFailureText(error));
    }
    setBusy(false);
  };

  const frame = [dockStyles.body, dockStyles.embedded];
  if (isHandled) {
    return (
      <View role="status" style={frame} testID="user-question-handled">
        <Text style={dockStyles.title}>{item.question}</Text>
        <RequestOutcome
          text={t(
            hasPassedFor(machineId, deadlineAt, now)
              ? 'i18nWobba.requestExpired'
              : 'i18nWobba.requestHandled',
          )}
          answered={false}
        />
      </View>
    );
  }
  return (
    <>
      <View style={frame} testID="user-question">
        {questions.length > 1 && (
          <View style={styles.progress}>
            <Text style={dockStyles.hint}>
              {t('i18nSession.answered', { count: answered, total: questions.length })}
            </Text>
            <PagerControls index={index} count={questions.length} onGo={setPage} />
          </View>
        )}
        <OrdinaryDecisionItemView key={item.id} item={item} draft={draft} busy={busy} onChange={change} />
        <Text style={dockStyles.hint}>{questionCountdownText(question, now)}</Text>
        <AnswerFailure text={failure} />
        <QuestionAnswers
          index={index}
          total={questions.length}
          answered={answered}
          busy={busy}
          sendLabel={t('i18nSession.submit')}
          onDismiss={() => void submit(dismissUserQuestion(question, 'dismissed in card'))}
          onNext={() => setPage(index + 1)}
          onSend={() => void submit(answerUserQuestion(question, drafts))}
          testIDs={{ dismiss: 'question-dismiss', next: 'question-next', send: 'question-submit' }}
        />
      </View>
      {children}
    </>
  );
}

const styles = StyleSheet.create({
  progress: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
});
