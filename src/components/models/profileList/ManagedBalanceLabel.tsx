/** The remaining balance that pays for the platform's models. */
import { StyleSheet } from 'react-native-unistyles';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { useBalanceInDialog } from '@/hooks/useBalanceStatus';
import { useIsSignedIn } from '@/hooks/useIsSignedIn';
import { t } from '@/text';
import { formatNumber } from '@/text/formatNumber';
import { ui } from '@/theme/sizeTokens';

const TEST_ID = 'profile-picker-managed-balance';

export function ManagedBalanceLabel() {
  const signedIn = useIsSignedIn();
  const { data, loading, error, reload } = useBalanceInDialog();
  if (error && !loading) {
    return (
      <PlainPressable onPress={() => void reload()} testID={TEST_ID}>
        <Text style={styles.label}>{t('balance.loadFailedRetry')}</Text>
      </PlainPressable>
    );
  }
  const balance = data
    ? t('balance.amount', { amount: formatNumber(data.balanceYuan, 2) })
    : t('balance.loading');
  return (
    <Text style={styles.label} testID={TEST_ID}>
      {signedIn ? balance : t('balance.signInToView')}
    </Text>
  );
}

const styles = StyleSheet.create((theme) => ({
  // Aligned with the title of the heading, after its chevron.
  label: {
    ...ui.type.caption,
    paddingLeft: ui.space[3] + ui.space[4] + ui.space[2],
    paddingRight: ui.space[3],
    paddingBottom: ui.space[1],
    color: theme.colors.textSecondary,
  },
}));
