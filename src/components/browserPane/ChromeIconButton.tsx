import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Icon, type IconName } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Tooltip } from '@/components/ui/Tooltip';
import { ui } from '@/theme/sizeTokens';

/** A button in the pane's toolbar. Its tooltip opens beside it, since the native pane would cover it below. */
export function ChromeIconButton({
  icon,
  label,
  hasTooltip = false,
  onPress,
  testID,
}: {
  icon: IconName;
  label: string;
  /** For an icon that isn't common in browsers. */
  hasTooltip?: boolean;
  onPress: () => void;
  testID: string;
}) {
  const { colors } = useUnistyles().theme;
  const [isHovered, setHovered] = useState(false);
  useEffect(() => {
    if (isHovered) return onPointerGone(() => setHovered(false));
  }, [isHovered]);

  return (
    <View style={isHovered && styles.above}>
      <PlainPressable
        accessibilityLabel={label}
        onHoverIn={() => setHovered(true)}
        onHoverOut={() => setHovered(false)}
        onPress={onPress}
        style={[styles.button, isHovered && styles.hovered]}
        testID={testID}
      >
        <Icon name={icon} size={16} color={colors.text} />
      </PlainPressable>
      {isHovered && hasTooltip && <Tooltip label={label} style={styles.tooltip} />}
    </View>
  );
}

/** The native pane takes over the pointer without an event for the page that the pointer has left. */
function onPointerGone(gone: () => void): () => void {
  const { documentElement } = document;
  window.addEventListener('blur', gone);
  window.addEventListener('pointerdown', gone, true);
  documentElement.addEventListener('pointerleave', gone);
  return () => {
    window.removeEventListener('blur', gone);
    window.removeEventListener('pointerdown', gone, true);
    documentElement.removeEventListener('pointerleave', gone);
  };
}

const styles = StyleSheet.create((theme) => ({
  button: {
    width: ui.control.compact,
    height: 28,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: ui.radius.pill,
  },
  above: { zIndex: 1 },
  hovered: { backgroundColor: theme.colors.surfaceRipple },
  tooltip: {
    left: '100%',
    top: 3,
    height: 22,
    justifyContent: 'center',
    backgroundColor: 'rgba(28, 28, 30, 0.92)',
    _web: { width: 'max-content' },
  },
}));
