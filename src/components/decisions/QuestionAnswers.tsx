/** The buttons below a question of a form that shows one at a time. */
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { Button } from '@/components/ui/Button';
import { AnswerRow } from '@/components/ui/request/AnswerRow';
import { t } from '@/text';

type QuestionAnswersProps = {
  index: number;
  total: number;
  answered: number;
  busy: boolean;
  sendLabel: string;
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
  sendLabel,
  onDismiss,
  onNext,
  onSend,
  testIDs,
}: QuestionAnswersProps) {
  const isLast = index === total - 1;
  return (
    <AnswerRow>
      <Button
        label={t('wobbaUi.dismiss')}
        variant="secondary"
        size="compact"
        disabled={busy}
        onPress={onDismiss}
        testID={testIDs.dismiss}
      />
      {total > 1 && (
        // Whoever goes on pressing it after the last question must not hit another button, so its place stays empty.
        <View aria-hidden={isLast} style={isLast && styles.empty}>
          <Button
            label={t('wobbaUi.nextQuestion')}
            variant="secondary"
            size="compact"
            disabled={busy || isLast}
            onPress={onNext}
            testID={isLast ? undefined : testIDs.next}
          />
        </View>
      )}
      <Button
        label={busy ? t('wobbaUi.submitting') : sendLabel}
        size="compact"
        disabled={busy || answered < total}
        onPress={onSend}
        testID={testIDs.send}
      />
    </AnswerRow>
  );
}

const styles = StyleSheet.create({
  empty: { opacity: 0, pointerEvents: 'none' },
});
