import { Button } from '@/components/ui/Button';
import { t } from '@/text';

type SendAnswerButtonProps = {
  /** Where it tells more than that the answer is sent. */
  label?: string;
  ready: boolean;
  sending: boolean;
  onPress: () => void;
  testID: string;
};

/** Sends the user's answer to the agent that asked. It stands last in its row. */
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
