/** The form on which the user answers an agent's questions, and what was answered. */
import { useRef, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { answerFailureText } from '@/attention/answerFailure';
import { Button } from '@/components/ui/Button';
import { AnswerFailure } from '@/components/ui/request/AnswerFailure';
import { AnswerRow } from '@/components/ui/request/AnswerRow';
import { ChoiceGroup } from '@/components/ui/request/ChoiceGroup';
import { ChoiceRow } from '@/components/ui/request/ChoiceRow';
import { dockStyles } from '@/components/ui/request/dockStyles';
import { Text } from '@/components/ui/Text';
import { sessionAllow } from '@/sync/ops/interactions';
import { loadCallAnswers, saveCallAnswer } from '@/sync/settings/persistence';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { errorText } from '@/utils/errorText';
import { revealHidden } from '@/utils/revealHidden';
import { frontendLog } from '@/utils/tauri';
import { ToolSectionView } from '../ToolPieces';
import type { ToolViewProps } from '../toolViewTypes';
import {
  type AskedQuestion,
  allQuestionsAnswered,
  askUserAnswerInput,
  askUserQuestions,
  type Choices,
  chooseOption,
  chosenLabels,
  givenAnswers,
} from './askUserAnswers';

export function AskUserQuestionView({ tool, sessionId }: ToolViewProps) {
  const requestId = tool.permission?.id;
  // The history that the device shows until the machine answers may end before the answer, and knows no requests.
  const [kept] = useState(() => loadCallAnswers()[requestId ?? tool.callId ?? '']);
  const [choices, setChoices] = useState<Choices>(() => new Map(kept?.choices));
  const [progress, setProgress] = useState<'open' | 'sending' | 'sent'>(kept?.isSent ? 'sent' : 'open');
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
            const sent = progress === 'sent' ? chosenLabels(questions, choices, place).join(', ') : '';
            return (
              <Text key={place} style={styles.answer}>
                {t('common.labelled', {
                  label: header || question,
                  value: sent || (given.get(question) ?? '-'),
                })}
              </Text>
            );
          })}
        </View>
      </ToolSectionView>
    );
  }

  const isOpen = tool.state === 'running' && progress === 'open';
  const canSubmit = !!sessionId && !!requestId && allQuestionsAnswered(questions, choices);

  const choose = (next: Choices) => {
    setChoices(next);
    if (requestId) saveCallAnswer(requestId, { choices: [...next], isSent: false });
  };

  const submit = async () => {
    if (!canSubmit || isSending.current) return;
    isSending.current = true;
    setProgress('sending');
    setFailure(null);
    try {
      const answer = askUserAnswerInput(tool.input, questions, choices);
      await sessionAllow(sessionId, requestId, undefined, undefined, 'approved', answer);
      setProgress('sent');
      saveCallAnswer(requestId, { choices: [...choices], isSent: true });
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
                ? (option) => choose(chooseOption(choices, place, option, question.multiSelect))
                : undefined
            }
          />
        ))}
        {tool.state === 'running' && (
          <>
            <AnswerFailure text={failure} testID="answer-failure" />
            <AnswerRow>
              <Button
                label={t('tools.askUserQuestion.submit')}
                size="compact"
                loading={progress === 'sending'}
                disabled={!canSubmit}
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
    <View style={dockStyles.body}>
      <View style={styles.head}>
        {header !== '' && (
          <View style={styles.chip}>
            <Text style={styles.chipText}>{revealHidden(header)}</Text>
          </View>
        )}
        <Text style={dockStyles.title}>{revealHidden(question)}</Text>
      </View>
      <ChoiceGroup question={question} multiSelect={multiSelect}>
        {options.map(({ label, description }, place) => (
          <ChoiceRow
            key={place}
            role={multiSelect ? 'checkbox' : 'radio'}
            label={label}
            detail={description ?? ''}
            checked={chosen.includes(place)}
            style={chosen.includes(place) && styles.chosen}
            labelStyle={semiBoldText()}
            locked={!onChoose}
            onPress={() => onChoose?.(place)}
            testID="question-option"
          />
        ))}
      </ChoiceGroup>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  form: { gap: ui.space[5] },
  head: { gap: ui.space[1] },
  chip: {
    alignSelf: 'flex-start',
    maxWidth: '100%',
    paddingHorizontal: ui.space[2],
    paddingVertical: 2,
    borderRadius: ui.space[1],
    backgroundColor: theme.colors.chat.panelLow,
  },
  chipText: {
    ...ui.type.caption,
    ...semiBoldText(),
    textTransform: 'uppercase',
    color: theme.colors.textSecondary,
  },
  chosen: { backgroundColor: theme.colors.chat.panelLow },
  summary: { gap: ui.space[1] },
  answer: { ...ui.type.secondary, color: theme.colors.text },
}));
