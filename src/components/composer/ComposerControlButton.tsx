/** The round buttons at the foot of the composers, with haptic feedback for each press. */
import type { ReactNode } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { ActivityIndicator } from '@/components/ui/ActivityIndicator';
import { hitArea } from '@/components/ui/hitArea';
import { Icon, type IconName } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { hapticsLight } from '@/platform/haptics';
import type { Theme } from '@/theme/themeTypes';
import { composerControl } from './composerControl';

type Tone = 'muted' | 'primary' | 'destructive';

type ButtonProps = {
  onPress: () => void;
  disabled?: boolean;
  /** Shows a spinner, and takes no presses. */
  loading?: boolean;
  accessibilityLabel?: string;
  /** The distance around the button at which presses still count. */
  hitSlop?: number;
  style?: StyleProp<ViewStyle>;
  testID?: string;
};

export type ComposerControlButtonProps = ButtonProps & {
  tone?: Tone;
  /** A function gets the colour that contrasts with the button. */
  children: ReactNode | ((tint: string) => ReactNode);
};

const [LIGHT, DARK] = ['#FFFFFF', '#111111'];
const DISABLED_OPACITY = 0.45;

export function ComposerControlButton({
  tone = 'muted',
  disabled = false,
  loading = false,
  hitSlop = 8,
  onPress,
  style,
  children,
  ...rest
}: ComposerControlButtonProps) {
  const { theme } = useUnistyles();
  const { fill, tint } = toneColors(tone, theme);
  const isOff = disabled || loading;
  const press = () => {
    hapticsLight();
    onPress();
  };
  return (
    <PlainPressable
      {...rest}
      aria-busy={loading || undefined}
      disabled={isOff}
      feedback={tone === 'muted' ? 'fill' : 'dim'}
      hitSlop={hitSlop}
      onPress={press}
      pressedStyle={styles.pressed}
      style={[
        composerControl.iconButton,
        styles.reach(hitSlop),
        { backgroundColor: fill },
        isOff && { opacity: DISABLED_OPACITY },
        style,
      ]}
    >
      {loading ? (
        <ActivityIndicator size="small" color={tint} />
      ) : typeof children === 'function' ? (
        children(tint)
      ) : (
        children
      )}
    </PlainPressable>
  );
}

export function ComposerIconButton({
  icon,
  active = false,
  destructive = false,
  ...rest
}: ButtonProps & { icon: IconName; active?: boolean; destructive?: boolean }) {
  return (
    <ComposerControlButton {...rest} tone={destructive ? 'destructive' : active ? 'primary' : 'muted'}>
      {(tint) => <Icon name={icon} size={18} color={tint} />}
    </ComposerControlButton>
  );
}

function toneColors(tone: Tone, { dark, colors }: Theme): { fill?: string; tint: string } {
  switch (tone) {
    case 'destructive':
      return { fill: colors.warningCritical, tint: LIGHT };
    case 'primary':
      return dark ? { fill: LIGHT, tint: DARK } : { fill: DARK, tint: LIGHT };
    case 'muted':
      return { tint: colors.textSecondary };
  }
}

const styles = StyleSheet.create({
  pressed: { opacity: 0.76 },
  reach: (slop: number) => hitArea(slop),
});
