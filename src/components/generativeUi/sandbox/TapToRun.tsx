import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Icon } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { Typography } from '@/theme/typography';

type TapToRunProps = {
  /** True when the page was just removed because it flooded the app with messages. */
  wasStopped?: boolean;
  onPress: () => void;
};

/** Replaces a page that doesn't start by itself. */
export function TapToRun({ wasStopped = false, onPress }: TapToRunProps) {
  const { textSecondary } = useUnistyles().theme.colors;
  return (
    <PlainPressable onPress={onPress} pressedStyle={styles.pressed} style={styles.box}>
      <Icon name="play-circle" size={32} color={textSecondary} />
      {wasStopped && <Text style={styles.caption}>{t('inlineUi.stoppedPage')}</Text>}
      <Text style={styles.caption}>{t('inlineUi.tapToRun')}</Text>
    </PlainPressable>
  );
}

const styles = StyleSheet.create((theme) => ({
  box: {
    minHeight: 120,
    alignItems: 'center',
    justifyContent: 'center',
    gap: ui.space[1],
    padding: ui.space[3],
  },
  pressed: { opacity: 0.7 },
  caption: {
    ...ui.type.caption,
    ...Typography.default(),
    textAlign: 'center',
    color: theme.colors.textSecondary,
  },
}));
