import { Pressable } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { Button, type ButtonProps } from '../Button';
import { hitArea } from '../hitArea';
import { Icon } from '../icons/Icon';

const CLOSE_SLOP = 8;

export type ModalButtonProps = Pick<
  ButtonProps,
  'onPress' | 'loading' | 'disabled' | 'variant' | 'grow' | 'testID'
> & {
  label: string;
  compact?: boolean;
};

export function ModalButton({ compact = true, ...rest }: ModalButtonProps) {
  return <Button {...rest} size={compact ? 'compact' : 'default'} focusVisibleRing />;
}

/** Closes a dialog. What was sent can't be taken back, so while that is on its way, it doesn't say "Cancel". */
export function ModalCancelButton({
  busy = false,
  ...rest
}: Pick<ModalButtonProps, 'onPress' | 'testID'> & { busy?: boolean }) {
  return <ModalButton {...rest} variant="secondary" label={t(busy ? 'modals.close' : 'common.cancel')} />;
}

export function ModalCloseButton({ onPress }: { onPress: () => void }) {
  const { theme } = useUnistyles();
  const rest = theme.dark ? 'rgba(255,255,255,0.07)' : 'rgba(0,0,0,0.05)';
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={t('modals.close')}
      hitSlop={CLOSE_SLOP}
      onPress={onPress}
      style={({ pressed }) => [
        styles.close,
        { backgroundColor: pressed ? theme.colors.surfacePressed : rest },
      ]}
    >
      <Icon name="close" size={17} color={theme.colors.textSecondary} />
    </Pressable>
  );
}

const styles = StyleSheet.create({
  close: {
    width: ui.control.compact,
    height: ui.control.compact,
    borderRadius: ui.radius.pill,
    alignItems: 'center',
    justifyContent: 'center',
    ...hitArea(CLOSE_SLOP),
  },
});
