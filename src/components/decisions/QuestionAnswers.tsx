/** The buttons below a question of a form that shows one at a time. */
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { Button } from '@/components/ui/Button';
import { AnswerRow } from '@/components/ui/request/AnswerRow';
import { SendAnswerButton } from '@/components/ui/request/SendAnswerButton';
import { t } from '@/text';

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
  const isLast = index === total - 1;
  const nextButton = (
    <Button
      label={t('wobbaUi.nextQuestion')}
      variant="secondary"
      size="compact"
      disabled={busy || isLast}
      onPress={onNext}
      testID={isLast ? undefined : testIDs.next}
    />
  );
  return (
    <AnswerRow>
      {/* Whoever goes on pressing it after the last question must not hit another button, so its place stays empty. */}
      {!isLast && nextButton}
      {isLast && total > 1 && (
        <View aria-hidden style={styles.empty}>
          {nextButton}
        </View>
      )}
      <AnswerRow>
        <Button
          label={t('wobbaUi.dismiss')}
          variant="secondary"
          size="compact"
          disabled={busy}
          onPress={onDismiss}
          testID={testIDs.dismiss}
        />
        <SendAnswerButton
          label={isComplete || total === 1 ? undefined : t('i18nWobba.submitProgress', { answered, total })}
          ready={isComplete}
          sending={busy}
          onPress={onSend}
          testID={testIDs.send}
        />
      </AnswerRow>
    </AnswerRow>
  );
}

const styles = StyleSheet.create({
  empty: { opacity: 0, pointerEvents: 'none' },
});
