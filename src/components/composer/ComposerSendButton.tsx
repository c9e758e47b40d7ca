/** One button for sending and stopping: it stops the agent while the composer is empty, and otherwise sends. */
import { useRef } from 'react';
import { Icon } from '@/components/ui/icons/Icon';
import { t } from '@/text';
import { elapsedSince } from '@/utils/clock';
import { ComposerControlButton } from './ComposerControlButton';

type ComposerSendButtonProps = {
  slot: 'abort' | 'send';
  canSend: boolean;
  /** The message or one of its files is being sent. */
  isBusy: boolean;
  isAborting: boolean;
  onSend: () => void;
  onAbort: () => void;
  /** The size of the square glyph on the button that stops the agent. */
  stopSize: number;
};

/** The second click of a double click on "Send" would stop the agent that has just started. */
const DOUBLE_CLICK_MS = 500;

export function ComposerSendButton({
  slot,
  canSend,
  isBusy,
  isAborting,
  onSend,
  onAbort,
  stopSize,
}: ComposerSendButtonProps) {
  const sentAt = useRef(0);
  const send = () => {
    sentAt.current = Date.now();
    onSend();
  };
  const abort = () => {
    if (elapsedSince(sentAt.current) > DOUBLE_CLICK_MS) onAbort();
  };

  // Both cases render the same element, so that it keeps the keyboard's focus.
  return slot === 'abort' ? (
    <ComposerControlButton
      accessibilityLabel={t('i18nWobba.stop')}
      loading={isAborting}
      onPress={abort}
      testID="chat-abort"
      tone="primary"
    >
      {(tint) => <Icon name="stop" size={stopSize} color={tint} />}
    </ComposerControlButton>
  ) : (
    <ComposerControlButton
      accessibilityLabel={t('i18nWobba.send')}
      disabled={!canSend}
      loading={isBusy}
      onPress={send}
      testID="chat-send"
      tone="primary"
    >
      {(tint) => <Icon name="arrow-up" size={18} color={tint} />}
    </ComposerControlButton>
  );
}
