import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Icon } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { Typography } from '@/theme/typography';

type TapToRunProps = {
  /** Why the page was just stopped, if it was. */
  stoppedFor?: keyof typeof STOP_TEXTS | null;
  onPress: () => void;
};

/** Says why a page was stopped. */
export const STOP_TEXTS = {
  overload: 'inlineUi.stoppedPage',
  keyboard: 'inlineUi.pageTookKeyboard',
  leaving: 'inlineUi.leftPage',
} as const;

/** Replaces a page that doesn't start by itself. */
export function TapToRun({ stoppedFor, onPress }: TapToRunProps) {
  const { textSecondary } = useUnistyles().theme.colors;
  return (
    <PlainPressable onPress={onPress} pressedStyle={styles.pressed} style={styles.box}>
      <Icon name="play-circle" size={32} color={textSecondary} />
      {stoppedFor && <Text style={styles.caption}>{t(STOP_TEXTS[stoppedFor])}</Text>}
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
