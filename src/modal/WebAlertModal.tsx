import { AppModal } from '@/components/ui/modalCard/AppModal';
import { AppModalBody, AppModalFooter, AppModalHeader } from '@/components/ui/modalCard/AppModalZones';
import { ModalButton } from '@/components/ui/modalCard/ModalButton';
import { t } from '@/text';
import { DialogContent } from './DialogContent';
import { confirmButtons, type ModalButtonSpec, type ModalConfigOf } from './modalManager';

/** With more buttons a row would grow too wide. */
const MAX_BUTTONS_IN_ROW = 2;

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
  const { title, message } = config;
  const buttons = config.type === 'confirm' ? confirmButtons(config) : (config.buttons ?? okButton());

  const press = (button: ModalButtonSpec, index: number) =>
    runThenClose(() => (config.type === 'confirm' ? onConfirm?.(index === 1) : button.onPress?.()), onClose);

  /** Runs the cancel button's action, since the caller may wait for an answer through the buttons. */
  const leave = () => {
    const cancel = buttons.findIndex(({ style }) => style === 'cancel');
    const button = buttons[cancel];
    if (button) press(button, cancel);
    else onClose();
  };

  const isUnasked = config.type === 'confirm' && config.isUnasked;

  const isStacked = buttons.length > MAX_BUTTONS_IN_ROW;
  const content = (
    <>
      {!!message && <DialogContent message={message} />}
      <AppModalFooter unasked={isUnasked ? config : null} stacked={isStacked}>
        {buttons.map((button, index) => (
          <ModalButton
            key={`${index} ${button.text}`}
            label={button.text}
            variant={VARIANTS[button.style ?? 'default']}
            onPress={() => press(button, index)}
          />
        ))}
      </AppModalFooter>
    </>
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
      {!!title && <AppModalHeader title={title} />}
      {/* A list of choices may be higher than the window. */}
      {isStacked ? <AppModalBody>{content}</AppModalBody> : content}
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
