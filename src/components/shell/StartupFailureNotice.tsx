/** Lies over the app when its start did not come to an end: what failed, and another try. */
import { useState } from 'react';
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { StyleSheet } from 'react-native-unistyles';
import { Button } from '@/components/ui/Button';
import { Text } from '@/components/ui/Text';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';

export function StartupFailureNotice({ detail, retry }: { detail: string; retry: () => void }) {
  const { top } = useSafeAreaInsets();
  const [dismissed, setDismissed] = useState(false);
  if (dismissed) return null;
  return (
    <View style={[styles.notice, { top: top + ui.space[3] }]} accessibilityRole="alert">
      <Text style={styles.text}>{t('startupDiagnostic.startFailed', { error: detail })}</Text>
      <View style={styles.actions}>
        <Button label={t('common.ok')} variant="ghost" size="compact" onPress={() => setDismissed(true)} />
        <Button label={t('common.retry')} size="compact" onPress={retry} />
      </View>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  notice: {
    position: 'absolute',
    zIndex: 1,
    alignSelf: 'center',
    width: '92%',
    maxWidth: ui.content.dialog,
    gap: ui.space[3],
    padding: ui.space[4],
    borderRadius: ui.radius.card,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: theme.colors.box.error.border,
    backgroundColor: theme.colors.box.error.background,
  },
  text: { ...ui.type.secondary, color: theme.colors.box.error.text },
  actions: { flexDirection: 'row', justifyContent: 'flex-end', gap: ui.space[2] },
}));
