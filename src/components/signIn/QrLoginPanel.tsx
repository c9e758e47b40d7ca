/** Shows a code for a signed-in device to scan, and signs in once that device has approved it. */
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { Button } from '@/components/ui/Button';
import { Text } from '@/components/ui/Text';
import { type TextKey, t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { QrCodeBox } from './QrCodeBox';
import { SignInFailure } from './SignInFailure';
import { type QrLoginState, useQrLogin } from './useQrLogin';

const WORDS = {
  starting: {},
  waiting: { status: 'i18nAuth.qrLoginWaiting' },
  'signing-in': { status: 'i18nAuth.qrLoginSigningIn' },
  expired: { cover: 'i18nAuth.qrLoginExpired' },
  error: { cover: 'i18nAuth.loginFailed' },
} as const satisfies Record<QrLoginState['state'], { status?: TextKey; cover?: TextKey }>;

export function QrLoginPanel({ onBack }: { onBack?: () => void }) {
  const { state, qrData, error, restart } = useQrLogin();
  const words = WORDS[state];
  const cover = 'cover' in words ? t(words.cover) : undefined;
  return (
    <View style={styles.panel} testID="qr-login-panel">
      <QrCodeBox data={qrData} cover={cover} testID="qr-login-code" />
      <View style={styles.words}>
        <Text aria-live="polite" style={styles.status} testID="qr-login-status">
          {'status' in words ? t(words.status) : ' '}
        </Text>
        <Text style={styles.hint}>{t('i18nAuth.qrLoginHint')}</Text>
      </View>
      <View style={styles.actions}>
        {!!error && (
          <SignInFailure error={error} onRetry={restart} diagnosticTestID="qr-login-network-diagnostic" />
        )}
        {!!cover && (
          <Button
            label={t('i18nAuth.qrLoginRefresh')}
            size="large"
            onPress={restart}
            focusVisibleRing
            testID="qr-login-refresh"
          />
        )}
        {onBack && (
          <Button
            label={t('i18nAuth.qrLoginBack')}
            variant="secondary"
            size="large"
            onPress={onBack}
            focusVisibleRing
            testID="qr-login-back"
          />
        )}
      </View>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  panel: { alignItems: 'center', gap: ui.space[4] },
  words: { gap: ui.space[1] },
  status: { ...ui.type.bodySmall, color: theme.colors.text, textAlign: 'center' },
  hint: { ...ui.type.caption, color: theme.colors.textSecondary, textAlign: 'center' },
  actions: { alignSelf: 'stretch', gap: ui.space[3] },
}));
