/** Shown over the app if its start has failed, with the reason and another try. */
import { useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Button } from '@/components/ui/Button';
import { Text } from '@/components/ui/Text';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { BannerCard } from './Banner';

export function StartupFailureNotice({ detail, retry }: { detail: string; retry: () => void }) {
  const { box } = useUnistyles().theme.colors;
  const [dismissed, setDismissed] = useState(false);
  if (dismissed) return null;
  return (
    <BannerCard borderColor={box.error.border} maxWidth={ui.content.dialog} testID="startup-failure">
      <Text accessibilityRole="alert" selectable style={styles.text}>
        {t('startupDiagnostic.startFailed', { error: detail })}
      </Text>
      <View style={styles.actions}>
        <Button label={t('common.ok')} variant="ghost" size="compact" onPress={() => setDismissed(true)} />
        <Button label={t('common.retry')} size="compact" onPress={retry} />
      </View>
    </BannerCard>
  );
}

const styles = StyleSheet.create({
  text: ui.type.secondary,
  actions: { flexDirection: 'row', justifyContent: 'flex-end', gap: ui.space[2] },
});
