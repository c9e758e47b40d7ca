/** The form on which the user answers an agent's questions, and what was answered. */
import { useRef, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { answerFailureText } from '@/attention/answerFailure';
import { AnswerFailure } from '@/components/decisions/AnswerFailure';
import { Button } from '@/components/ui/Button';
import { Icon } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { sessionAllow } from '@/sync/ops/interactions';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { errorText } from '@/utils/errorText';
import { frontendLog } from '@/utils/tauri';
import { ToolSectionView } from '../ToolPieces';
import type { ToolViewProps } from '../toolViewTypes';
import {
  type AskedOption,
  type AskedQuestion,
  allQuestionsAnswered,
  askUserAnswerInput,
  askUserQuestions,
  chooseOption,
  chosenLabels,
  givenAnswers,
  NO_CHOICES,
} from './askUserAnswers';

const MARK_SIZE = 20;

export function AskUserQuestionView({ tool, sessionId }: ToolViewProps) {
  const [choices, setChoices] = useState(NO_CHOICES);
  const [progress, setProgress] = useState<'open' | 'sending' | 'sent'>('open');
  const [failure, setFailure] = useState<string | null>(null);
  // Two quick presses both arrive before the next rendering.
  const isSending = useRef(false);
  const questions = askUserQuestions(tool.input);
  if (questions.length === 0) return null;

  if (progress === 'sent' || tool.state === 'completed') {
    const given = givenAnswers(tool);
    return (
      <ToolSectionView>
        {questions.map(({ question, header }, place) => (
          <Text key={place} style={styles.summary}>
            <Text style={styles.summaryHeader}>{`${header}: `}</Text>
            {(chosenLabels(questions, choices, place).join(', ') || given.get(question)) ?? '-'}
          </Text>
        ))}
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
            dimmed={tool.state !== 'running'}
            onChoose={
              isOpen
                ? (option) => setChoices(chooseOption(choices, place, option, question.multiSelect))
                : undefined
            }
          />
        ))}
        {tool.state === 'running' && (
          <View style={styles.actions}>
            <AnswerFailure text={failure} testID="answer-failure" />
            <Button
              size="compact"
              label={t('tools.askUserQuestion.submit')}
              disabled={!canSubmit}
              loading={progress === 'sending'}
              onPress={() => void submit()}
              testID="question-submit"
            />
          </View>
        )}
      </View>
    </ToolSectionView>
  );
}

type QuestionProps = {
  question: AskedQuestion;
  chosen: readonly number[];
  dimmed: boolean;
  onChoose: ((option: number) => void) | undefined;
};

function Question({ question, chosen, dimmed, onChoose }: QuestionProps) {
  return (
    <View style={styles.question}>
      {!!question.header && (
        <View style={styles.chip}>
          <Text style={styles.chipText}>{question.header}</Text>
        </View>
      )}
      <Text style={styles.questionText}>{question.question}</Text>
      <View
        role={question.multiSelect ? 'group' : 'radiogroup'}
        style={[styles.options, dimmed && styles.dimmed]}
      >
        {question.options.map((option, place) => (
          <Option
            key={place}
            option={option}
            role={question.multiSelect ? 'checkbox' : 'radio'}
            isChosen={chosen.includes(place)}
            onPress={onChoose && (() => onChoose(place))}
          />
        ))}
      </View>
    </View>
  );
}

type OptionProps = {
  option: AskedOption;
  role: 'radio' | 'checkbox';
  isChosen: boolean;
  onPress: (() => void) | undefined;
};

function Option({ option: { label, description }, role, isChosen, onPress }: OptionProps) {
  const { theme } = useUnistyles();
  return (
    <PlainPressable
      role={role}
      aria-checked={isChosen}
      onPress={onPress}
      feedback="fill"
      style={[styles.option, isChosen && styles.chosenOption]}
      testID="question-option"
    >
      <View style={[styles.mark, role === 'radio' && styles.round, isChosen && styles.chosenMark(role)]}>
        {isChosen &&
          (role === 'radio' ? (
            <View style={styles.dot} />
          ) : (
            <Icon name="checkmark" size={14} color={theme.colors.surface} />
          ))}
      </View>
      <View style={styles.words}>
        <Text style={styles.label}>{label}</Text>
        {!!description && <Text style={styles.description}>{description}</Text>}
      </View>
    </PlainPressable>
  );
}

const styles = StyleSheet.create((theme) => ({
  form: { gap: ui.space[5] },
  actions: { alignItems: 'flex-end', gap: ui.space[2] },
  summary: { ...ui.type.bodySmall, color: theme.colors.text },
  summaryHeader: { color: theme.colors.textSecondary },
  question: { gap: ui.space[2] },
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
  questionText: { ...ui.type.body, ...semiBoldText(), color: theme.colors.text },
  options: { gap: ui.space[2] },
  dimmed: { opacity: 0.6 },
  option: {
    flexDirection: 'row',
    gap: ui.space[3],
    padding: ui.space[3],
    borderRadius: ui.radius.control,
    borderWidth: 1,
    borderColor: theme.colors.surfaceRipple,
  },
  chosenOption: { borderColor: theme.colors.text, backgroundColor: theme.colors.chat.panelLow },
  mark: {
    width: MARK_SIZE,
    height: MARK_SIZE,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: ui.space[1],
    borderWidth: 1.5,
    borderColor: theme.colors.textSecondary,
  },
  round: { borderRadius: MARK_SIZE / 2 },
  chosenMark: (role: 'radio' | 'checkbox') => ({
    borderColor: theme.colors.text,
    backgroundColor: role === 'checkbox' ? theme.colors.text : 'transparent',
  }),
  dot: { width: 10, height: 10, borderRadius: 5, backgroundColor: theme.colors.text },
  words: { flex: 1, minWidth: 0 },
  label: { ...ui.type.bodySmall, ...semiBoldText(), color: theme.colors.text },
  description: { ...ui.type.label, color: theme.colors.textSecondary },
}));
