/** The head of the share screen in each of its states. */
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { Button, buttonTextInset } from '@/components/ui/Button';
import { Text } from '@/components/ui/Text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { SHARE_TEXTS } from './shareTexts';

export function ShareBar({
  title,
  onCancel,
  busy,
  top,
}: {
  title: string;
  onCancel: () => void;
  busy: boolean;
  /** The safe area's inset. */
  top: number;
}) {
  return (
    <View testID="share-bar" style={[styles.bar, { paddingTop: top + ui.space[2] }]}>
      <Text accessibilityRole="header" numberOfLines={1} style={styles.title} testID="share-title">
        {title}
      </Text>
      <Button
        label={SHARE_TEXTS.cancel}
        variant="ghost"
        disabled={busy}
        onPress={onCancel}
        style={styles.cancel}
        testID="share-cancel"
      />
    </View>
  );
}

const styles = StyleSheet.create({
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[3],
    paddingBottom: ui.space[2],
    paddingHorizontal: ui.space[4],
  },
  title: { ...ui.type.title, ...semiBoldText(), flex: 1 },
  cancel: { marginRight: -buttonTextInset() },
});
