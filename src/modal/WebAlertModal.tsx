import { AppModal } from '@/components/ui/modalCard/AppModal';
import { AppModalFooter, AppModalHeader } from '@/components/ui/modalCard/AppModalZones';
import { ModalButton } from '@/components/ui/modalCard/ModalButton';
import { t } from '@/text';
import { wholeQuestion } from '@/utils/wholeQuestion';
import { DialogContent } from './DialogContent';
import { confirmButtons, type ModalButtonSpec, type ModalConfigOf } from './modalManager';

/** With more buttons a row would grow too wide. */
const MAX_BUTTONS_IN_ROW = 2;

/** A longer text may have to be scrolled before an answer shows, so there is another way out at the top. */
const SHORT_MESSAGE_CHARS = 300;

/** What surely fits the two lines of a title on a phone. */
const TITLE_MAX_CHARS = 50;

const VARIANTS = { default: 'primary', cancel: 'secondary', destructive: 'destructive' } as const;

/** Shows a message, or asks for a yes or no, where the system has no dialog of its own. */
export function WebAlertModal({
  config,
  onConfirm,
  onClose,
}: {
  config: ModalConfigOf<'alert' | 'confirm'>;
  onConfirm?: (confirmed: boolean) => void;
  onClose: () => void;
}) {
  const answers = config.type === 'confirm' ? confirmButtons(config) : config.buttons;
  const buttons = answers ?? okButton();
  const { title, message } = answers ? wholeQuestion(config, answers, TITLE_MAX_CHARS) : config;

  const press = (button: ModalButtonSpec, index: number) =>
    runThenClose(() => (config.type === 'confirm' ? onConfirm?.(index === 1) : button.onPress?.()), onClose);

  /** Runs the cancel button's action, since the caller may wait for an answer through the buttons. */
  const leave = () => {
    const cancel = buttons.findIndex(({ style }) => style === 'cancel');
    const button = buttons[cancel];
    if (button) press(button, cancel);
    else onClose();
  };

  // Only what is approved must be seen whole first. The "OK" of a long error is always in sight.
  const isNotice = buttons.every(
    ({ style, onPress }) => style === 'cancel' || (buttons.length === 1 && !onPress),
  );
  const hasClose = !isNotice && (message?.length ?? 0) > SHORT_MESSAGE_CHARS;
  const isUnasked = config.type === 'confirm' && config.isUnasked;

  const footer = (
    <AppModalFooter unasked={isUnasked ? config : null} stacked={buttons.length > MAX_BUTTONS_IN_ROW}>
      {buttons.map((button, index) => (
        <ModalButton
          key={`${index} ${button.text}`}
          label={button.text}
          variant={VARIANTS[button.style ?? 'default']}
          onPress={() => press(button, index)}
        />
      ))}
    </AppModalFooter>
  );
  return (
    <AppModal
      visible
      variant="center"
      dismissOnBackdrop={false}
      // Whoever is typing would press the button.
      initialFocus={isUnasked ? undefined : focusedButton(buttons)}
      onClose={leave}
    >
      {(!!title || hasClose) && <AppModalHeader title={title ?? ''} onClose={hasClose ? leave : undefined} />}
      {!!message && <DialogContent message={message} answers={isNotice ? undefined : footer} />}
      {(isNotice || !message) && footer}
    </AppModal>
  );
}

function okButton(): ModalButtonSpec[] {
  return [{ text: t('common.ok') }];
}

/** A button whose action fails closes its dialog all the same. */
function runThenClose(run: () => void, close: () => void): void {
  try {
    run();
  } finally {
    close();
  }
}

/** Enter presses it: the dialog's purpose, unless that destroys something. */
function focusedButton(buttons: readonly ModalButtonSpec[]): number {
  const styles = buttons.map(({ style = 'default' }) => style);
  return Math.max(0, styles.indexOf(styles.includes('default') ? 'default' : 'cancel'));
}
