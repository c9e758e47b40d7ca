import { type StyleProp, View, type ViewStyle } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { ui } from '@/theme/sizeTokens';
import { Text } from './Text';

/** Names the control under the pointer. Screen readers have the control's own label. */
export function Tooltip({
  label,
  style,
}: {
  label: string;
  /** Its place beside the control. */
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
