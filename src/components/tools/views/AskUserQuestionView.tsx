/** The form on which the user answers an agent's questions, and what was answered. */
import { useRef, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { answerFailureText } from '@/attention/answerFailure';
import { AnswerFailure } from '@/components/ui/request/AnswerFailure';
import { AnswerRow } from '@/components/ui/request/AnswerRow';
import { ChoiceRow } from '@/components/ui/request/ChoiceRow';
import { QuestionBlock } from '@/components/ui/request/QuestionBlock';
import { RequestOutcome } from '@/components/ui/request/RequestOutcome';
import { SendAnswerButton } from '@/components/ui/request/SendAnswerButton';
import { sessionAllow } from '@/sync/ops/interactions';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { errorText } from '@/utils/errorText';
import { frontendLog } from '@/utils/tauri';
import { ToolSectionView } from '../ToolPieces';
import type { ToolViewProps } from '../toolViewTypes';
import {
  type AskedQuestion,
  allQuestionsAnswered,
  askUserAnswerInput,
  askUserQuestions,
  chooseOption,
  chosenLabels,
  givenAnswers,
  NO_CHOICES,
} from './askUserAnswers';

export function AskUserQuestionView({ tool, sessionId }: ToolViewProps) {
  const [choices, setChoices] = useState(NO_CHOICES);
  const [progress, setProgress] = useState<'open' | 'sending' | 'sent'>('open');
  const [failure, setFailure] = useState<string | null>(null);
  // A second press can arrive before the next render.
  const isSending = useRef(false);
  const questions = askUserQuestions(tool.input);
  if (questions.length === 0) return null;

  if (progress === 'sent' || tool.state === 'completed') {
    const given = givenAnswers(tool);
    return (
      <ToolSectionView>
        <View style={styles.summary}>
          {questions.map(({ question, header }, place) => {
            const answer = chosenLabels(questions, choices, place).join(', ') || given.get(question);
            const text = t('common.labelled', { label: header || question, value: answer ?? '-' });
            return <RequestOutcome key={place} text={text} answered={answer !== undefined} />;
          })}
        </View>
      </ToolSectionView>
    );
  }

  const requestId = tool.permission?.id;
  const isOpen = tool.state === 'running' && progress === 'open';
  const canSubmit = !!sessionId && !!requestId && allQuestionsAnswered(questions, choices);

  const submit = async () => {
    if (!canSubmit || isSending.current) return;
    isSending.current = true;
    setProgress('sending');
    setFailure(null);
    try {
      const answer = askUserAnswerInput(tool.input, questions, choices);
      await sessionAllow(sessionId, requestId, undefined, undefined, 'approved', answer);
      setProgress('sent');
    } catch (error) {
      // The agent still waits, so the form stays, with what was chosen.
      frontendLog(`[tools] an answer was not sent: ${errorText(error)}`, 'warn');
      setFailure(answerFailureText(error));
      setProgress('open');
    }
    isSending.current = false;
  };

  return (
    <ToolSectionView>
      <View style={styles.form}>
        {questions.map((question, place) => (
          <Question
            key={place}
            question={question}
            chosen={choices.get(place) ?? []}
            onChoose={
              isOpen
                ? (option) => setChoices(chooseOption(choices, place, option, question.multiSelect))
                : undefined
            }
          />
        ))}
        {tool.state === 'running' && (
          <>
            <AnswerFailure text={failure} testID="answer-failure" />
            <AnswerRow>
              <SendAnswerButton
                label={t('tools.askUserQuestion.submit')}
                ready={canSubmit}
                sending={progress === 'sending'}
                onPress={() => void submit()}
                testID="question-submit"
              />
            </AnswerRow>
          </>
        )}
      </View>
    </ToolSectionView>
  );
}

type QuestionProps = {
  question: AskedQuestion;
  chosen: readonly number[];
  onChoose: ((option: number) => void) | undefined;
};

function Question({ question: { header, question, multiSelect, options }, chosen, onChoose }: QuestionProps) {
  return (
    <QuestionBlock header={header} question={question} multiSelect={multiSelect}>
      {options.map(({ label, description }, place) => (
        <ChoiceRow
          key={place}
          role={multiSelect ? 'checkbox' : 'radio'}
          label={label}
          detail={description ?? ''}
          checked={chosen.includes(place)}
          locked={!onChoose}
          onPress={() => onChoose?.(place)}
          testID="question-option"
        />
      ))}
    </QuestionBlock>
  );
}

const styles = StyleSheet.create({
  form: { gap: ui.space[5] },
  summary: { gap: ui.space[1] },
});
