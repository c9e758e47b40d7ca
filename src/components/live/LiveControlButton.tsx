import { useUnistyles } from 'react-native-unistyles';
import { CALL_COLORS, RoundCallButton, type RoundCallButtonProps } from './RoundCallButton';

/** A control of a running call: what is switched on is drawn inverted. */
export function LiveControlButton({
  active = true,
  destructive = false,
  ...rest
}: Pick<RoundCallButtonProps, 'icon' | 'label' | 'onPress' | 'testID'> & {
  active?: boolean;
  /** Ends the call. */
  destructive?: boolean;
}) {
  const { colors } = useUnistyles().theme;
  const look = () => {
    if (destructive) return { background: CALL_COLORS.hangUp, color: CALL_COLORS.onButton };
    if (active) return { background: colors.text, color: colors.groupped.background };
    return { background: colors.surfaceRipple, color: colors.textSecondary };
  };
  return <RoundCallButton {...rest} {...look()} labelColor={colors.textSecondary} isHangUp={destructive} />;
}
