import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { useWobbaBadge } from '@/components/decisions/useWobbaBadge';
import { GlassSurface } from '@/components/ui/GlassSurface';
import { Icon } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { GLASS_CONTROL_SIZE } from '@/components/wobba/glassMetrics';
import { WobbaBadgePill } from '@/components/wobba/WobbaAvatar';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';

/** With a `mainThreadId`, the button shows how many cards of that persona wait for an answer. */
export function PhoneWobbaDrawerButton({
  mainThreadId,
  onOpen,
}: {
  mainThreadId?: string;
  onOpen: () => void;
}) {
  const { colors } = useUnistyles().theme;
  const badge = useWobbaBadge(mainThreadId ?? '', true);
  return (
    <PlainPressable
      accessibilityLabel={t('wobbaUi.mine')}
      onPress={onOpen}
      pressedStyle={styles.pressed}
      style={styles.button}
      testID="open-drawer"
    >
      <GlassSurface style={styles.circle}>
        <Icon name="menu" size={20} color={colors.text} />
      </GlassSurface>
      <View style={styles.badge}>
        <WobbaBadgePill badge={badge} />
      </View>
    </PlainPressable>
  );
}

const styles = StyleSheet.create({
  button: { borderRadius: ui.radius.pill },
  pressed: { opacity: 0.7 },
  circle: {
    width: GLASS_CONTROL_SIZE,
    height: GLASS_CONTROL_SIZE,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: ui.radius.pill,
  },
  badge: { position: 'absolute', top: -2, right: -4 },
});
