import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { Icon } from '@/components/ui/icons/Icon';
import { useDialogWords } from '@/components/ui/modalCard/dialogWords';
import { Text } from '@/components/ui/Text';
import { CAPABILITY_META, capabilityCopy } from '@/sync/inbox/device/capabilityRows';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';

/** App icons look the same in every theme. */
const TILE_COLOR = '#FFFFFF';
const HEART_SHARE = 0.62;
const CORNER_SHARE = 0.24;

/** Screen readers skip the icon, since it always stands beside the name. */
export function AppleHealthIcon({ size }: { size: number }) {
  return (
    <View
      aria-hidden
      style={[styles.tile, { width: size, height: size, borderRadius: Math.round(size * CORNER_SHARE) }]}
    >
      <Icon name="heart" size={Math.round(size * HEART_SHARE)} color={CAPABILITY_META.health.color} />
    </View>
  );
}

/** The icon with the name, which also is the accessible name of the dialog around it. */
export function AppleHealthBadge({ size = ui.control.default, testID }: { size?: number; testID?: string }) {
  const { titleId } = useDialogWords();
  return (
    <View testID={testID} style={styles.badge}>
      <AppleHealthIcon size={size} />
      <Text id={titleId} accessibilityRole="header" style={styles.name}>
        {capabilityCopy('health').name}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  badge: { flexDirection: 'row', alignItems: 'center', gap: ui.space[3] },
  tile: {
    flexShrink: 0,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: theme.colors.divider,
    backgroundColor: TILE_COLOR,
  },
  name: { ...ui.type.title, ...semiBoldText(), flexShrink: 1, color: theme.colors.text },
}));
