/** Replaces the home while the chosen computer is offline. */
import { StyleSheet } from 'react-native-unistyles';
import { Button } from '@/components/ui/Button';
import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { PRODUCT_NAME } from '@/config/branding';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { useMachineRefresh } from '../useMachineRefresh';

export function TargetMachineOffline() {
  // If this fails, the page is still correct.
  const { refreshing, refresh } = useMachineRefresh(() => {});
  return (
    <CenteredNotice
      icon="cloud-offline-outline"
      title={t('i18nSession.computerOffline')}
      hint={t('i18nSession.computerOfflineSignIn', { product: PRODUCT_NAME })}
      testID="target-machine-offline"
    >
      <Button
        label={t('common.retry')}
        loading={refreshing}
        onPress={refresh}
        style={[styles.retry, refreshing && styles.busy]}
      />
    </CenteredNotice>
  );
}

const styles = StyleSheet.create({
  // Keeps the button's width while a spinner replaces the label.
  retry: { marginTop: ui.space[2], minWidth: 112 },
  busy: { opacity: 0.6 },
});
