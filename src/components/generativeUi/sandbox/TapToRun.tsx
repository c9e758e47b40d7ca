import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Icon } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { Typography } from '@/theme/typography';

/** Stands in the place of a page that doesn't start by itself. */
export function TapToRun({ onPress }: { onPress: () => void }) {
  const { textSecondary } = useUnistyles().theme.colors;
  return (
    <PlainPressable onPress={onPress} pressedStyle={styles.pressed} style={styles.box}>
      <Icon name="play-circle" size={32} color={textSecondary} />
      <Text style={styles.caption}>{t('inlineUi.tapToRun')}</Text>
    </PlainPressable>
  );
}

const styles = StyleSheet.create((theme) => ({
  box: { height: 120, alignItems: 'center', justifyContent: 'center', gap: ui.space[1] },
  pressed: { opacity: 0.7 },
  caption: { ...ui.type.caption, ...Typography.default(), color: theme.colors.textSecondary },
}));
