/** The buttons below a question of a form that shows one at a time. */
import { View } from 'react-native';
import { Button } from '@/components/ui/Button';
import { t } from '@/text';
import { dockStyles } from './dockStyles';
import { SendAnswerButton } from './SendAnswerButton';

type QuestionAnswersProps = {
  index: number;
  total: number;
  answered: number;
  busy: boolean;
  onDismiss: () => void;
  onNext: () => void;
  onSend: () => void;
  testIDs: { dismiss: string; next: string; send: string };
};

export function QuestionAnswers({
  index,
  total,
  answered,
  busy,
  onDismiss,
  onNext,
  onSend,
  testIDs,
}: QuestionAnswersProps) {
  const isComplete = answered === total;
  return (
    <View style={dockStyles.actions}>
      <Button
        label={t('wobbaUi.dismiss')}
        variant="secondary"
        size="compact"
        disabled={busy}
        onPress={onDismiss}
        testID={testIDs.dismiss}
      />
      {index < total - 1 && (
        <Button
          label={t('wobbaUi.nextQuestion')}
          variant="secondary"
          size="compact"
          disabled={busy}
          onPress={onNext}
          testID={testIDs.next}
        />
      )}
      <SendAnswerButton
        label={isComplete || total === 1 ? undefined : t('i18nWobba.submitProgress', { answered, total })}
        ready={isComplete}
        sending={busy}
        onPress={onSend}
        testID={testIDs.send}
      />
    </View>
  );
}
