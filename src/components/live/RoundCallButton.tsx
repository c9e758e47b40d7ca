/** A round button of a call, with its name below. */
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { Icon, type IconName } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { hapticsLight } from '@/platform/haptics';
import { ui } from '@/theme/sizeTokens';

/** The usual colours of telephones, the same in every theme. */
export const CALL_COLORS = { answer: '#30B158', hangUp: '#E5484D', onButton: '#FFFFFF' } as const;

export type RoundCallButtonProps = {
  icon: IconName;
  label: string;
  onPress: () => void;
  background: string;
  color: string;
  labelColor: string;
  size?: number;
  /** Draws the icon's receiver lying down. */
  isHangUp?: boolean;
  testID?: string;
};

export function RoundCallButton({
  icon,
  label,
  onPress,
  background,
  color,
  labelColor,
  size = 60,
  isHangUp = false,
  testID,
}: RoundCallButtonProps) {
  return (
    <PlainPressable
      accessibilityLabel={label}
      onPress={() => {
        hapticsLight();
        onPress();
      }}
      pressedStyle={styles.pressed}
      style={styles.button}
      testID={testID}
    >
      <View style={[styles.circle, { width: size, height: size, backgroundColor: background }]}>
        <View style={isHangUp && styles.hangUp}>
          <Icon name={icon} size={size * 0.4} color={color} />
        </View>
      </View>
      <Text numberOfLines={1} style={[styles.label, { color: labelColor }]}>
        {label}
      </Text>
    </PlainPressable>
  );
}

const styles = StyleSheet.create({
  button: { alignItems: 'center', gap: ui.space[2], width: 84, borderRadius: ui.radius.control },
  pressed: { opacity: 0.7 },
  circle: { alignItems: 'center', justifyContent: 'center', borderRadius: ui.radius.pill },
  hangUp: { transform: [{ rotate: '135deg' }] },
  label: { ...ui.type.caption },
});
