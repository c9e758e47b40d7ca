/** The style of the controls on top of a picture, and of the same controls beside a picture on a page. */
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Icon, type IconName } from '@/components/ui/icons/Icon';
import { PlainPressable, type PlainPressableProps } from '@/components/ui/PlainPressable';
import { ui } from '@/theme/sizeTokens';

export type ChromeTone = 'overlay' | 'page';

/** The same in every theme. */
const OVERLAY_LOOK = {
  color: '#ffffff',
  label: { backgroundColor: 'rgba(0,0,0,0.55)' },
  // The shadow keeps the white icon visible on a white picture.
  button: { backgroundColor: 'rgba(255,255,255,0.2)', filter: 'drop-shadow(0 0 3px #000000)' },
};

/** The default focus ring has the theme's colour, which may be black. */
export const overlayFocus = StyleSheet.create({
  ring: { _web: { '_focus-visible': { boxShadow: `0 0 0 2px ${OVERLAY_LOOK.color}` } } },
});

export function useChromeLook(tone: ChromeTone) {
  const { colors } = useUnistyles().theme;
  if (tone === 'overlay') return OVERLAY_LOOK;
  const box = { backgroundColor: colors.surfaceHighest };
  return { color: colors.text, label: box, button: box };
}

type ChromeButtonProps = Omit<PlainPressableProps, 'style' | 'children'> & {
  icon: IconName;
  iconSize?: number;
  /** The name of the button for screen readers. */
  label: string;
  tone?: ChromeTone;
};

export function ChromeButton({ icon, iconSize = 20, label, tone = 'overlay', ...rest }: ChromeButtonProps) {
  const { color, button } = useChromeLook(tone);
  return (
    <PlainPressable
      {...rest}
      aria-label={label}
      style={[
        button,
        styles.button,
        tone === 'overlay' && overlayFocus.ring,
        rest.disabled && styles.disabled,
      ]}
    >
      <Icon name={icon} size={iconSize} color={color} />
    </PlainPressable>
  );
}

const styles = StyleSheet.create({
  button: {
    width: ui.control.default,
    height: ui.control.default,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: ui.radius.pill,
  },
  disabled: { opacity: 0.3 },
});
