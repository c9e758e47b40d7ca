import { type StyleProp, View, type ViewStyle } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { ui } from '@/theme/sizeTokens';
import { Text } from './Text';

/** Shows the name of the control under the pointer. Screen readers use the control's own label instead. */
export function Tooltip({
  label,
  style,
}: {
  label: string;
  /** Position beside the control. */
  style: StyleProp<ViewStyle>;
}) {
  return (
    <View aria-hidden style={[styles.tooltip, style]}>
      <Text numberOfLines={1} style={styles.text}>
        {label}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  tooltip: {
    position: 'absolute',
    maxWidth: 200,
    paddingHorizontal: ui.space[2],
    paddingVertical: 2,
    borderRadius: 6,
    backgroundColor: theme.colors.overlay.hud,
    pointerEvents: 'none',
  },
  text: { ...ui.type.caption, color: theme.colors.overlay.hudText },
}));
