/** A full screen that describes a failure and offers another try. */
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { Button } from '@/components/ui/Button';
import { Text } from '@/components/ui/Text';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';

/**
 * `retry` returns a promise because the button takes it as its `action`, not as a plain press
 * handler.
 */
type FailureViewProps = { title: string; detail: string; retry: () => Promise<unknown> };

/**
 * Calls `t` directly and relies on no language provider, since `RootErrorBoundary` shows it in
 * place of the root layout. That caller subscribes to the language itself.
 */
export function FailureView({ title, detail, retry }: FailureViewProps) {
  return (
    <View style={styles.page} accessibilityRole="alert">
      <Text style={styles.title}>{title}</Text>
      <Text style={styles.detail} selectable>
        {detail}
      </Text>
      <Button label={t('common.retry')} action={retry} testID="failure-retry" />
    </View>
  );
}

/**
 * The detail can be a long error text, so its width is capped, while the page's padding keeps it
 * off the edges of narrow screens.
 */
const styles = StyleSheet.create((theme) => ({
  page: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    gap: ui.space[4],
    padding: ui.space[6],
    backgroundColor: theme.colors.surface,
  },
  title: { ...ui.type.title, ...semiBoldText(), color: theme.colors.text, textAlign: 'center' },
  detail: {
    ...ui.type.secondary,
    color: theme.colors.textSecondary,
    textAlign: 'center',
    maxWidth: ui.content.dialog,
  },
}));
