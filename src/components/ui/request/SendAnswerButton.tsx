import { t } from '@/text';
import { Button } from '../Button';

type SendAnswerButtonProps = {
  /** Replaces "Submit", for example to show how many questions are answered. */
  label?: string;
  ready: boolean;
  sending: boolean;
  onPress: () => void;
  testID: string;
};

/** Sends the user's answer to the agent. Place it last in its row. */
export function SendAnswerButton({ label, ready, sending, onPress, testID }: SendAnswerButtonProps) {
  return (
    <Button
      label={label ?? t('wobbaUi.submit')}
      accessibilityLabel={sending ? t('wobbaUi.submitting') : undefined}
      size="compact"
      loading={sending}
      disabled={!ready}
      onPress={onPress}
      testID={testID}
    />
  );
}
