/** The sign-in screen: e-mail and password. */
import { router } from 'expo-router';
import { useEffect, useState } from 'react';
import { ScrollView, View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { useAuth } from '@/auth/AuthContext';
import { Button } from '@/components/ui/Button';
import { FormField, TextField } from '@/components/ui/FormField';
import { Text } from '@/components/ui/Text';
import { SHORT_NAME } from '@/config/branding';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText, Typography } from '@/theme/typography';
import { loginWithPassword } from './emailSignIn';

/**
 * Turns the e-mail and password into tokens with `loginWithPassword` and hands those to `login` of
 * the context. It doesn't navigate when that returns: the change of `isAuthenticated` does,
 * through the effect below.
 */
export function Login() {
  const { isAuthenticated, login } = useAuth();
  const [email, setEmail] = useState('');
  const [password, setPassword] = useState('');
  const [error, setError] = useState<string | null>(null);
  const [busy, setBusy] = useState(false);
  // The password isn't trimmed, as spaces may belong to it: a password of blanks counts as filled
  // in, an e-mail of blanks doesn't.
  const complete = email.trim() !== '' && password !== '';

  // Opened as a screen of its own, it gives way to the home beneath it.
  useEffect(() => {
    // Tests `isAuthenticated`, not `hasAppAccess`: a user in local mode has access already but
    // must be able to stay here and sign in.
    if (isAuthenticated) router.dismissTo('/');
  }, [isAuthenticated]);

  const signIn = async () => {
    // Submitting from the keyboard gets here without the button, so its disabled state alone
    // wouldn't stop an incomplete form or a second request.
    if (!complete || busy) return;
    setBusy(true);
    setError(null);
    try {
      await login(await loginWithPassword(email, password));
    } catch (failure) {
      // With `||`, an error whose message is empty also falls back to the general text; `??` would
      // show a blank alert.
      setError((failure instanceof Error && failure.message) || t('i18nAuth.loginFailed'));
      // Reset on failure alone: after a success the form stays busy until the screen gives way, so
      // it can't be sent again.
      setBusy(false);
    }
  };

  // Without `keyboardShouldPersistTaps`, the first tap on the button while the keyboard is open
  // would merely close the keyboard.
  return (
    <ScrollView
      style={styles.page}
      contentContainerStyle={styles.content}
      keyboardShouldPersistTaps="handled"
      testID="login-page"
    >
      <View style={styles.panel}>
        <Text style={styles.name}>{SHORT_NAME}</Text>
        <Text style={styles.title}>{t('i18nAuth.signIn')}</Text>
        <FormField label={t('i18nAuth.email')}>
          <TextField
            value={email}
            onChangeText={setEmail}
            onSubmitEditing={signIn}
            autoCapitalize="none"
            autoComplete="email"
            autoCorrect={false}
            keyboardType="email-address"
            testID="login-email-input"
          />
        </FormField>
        <FormField label={t('i18nAuth.password')}>
          <TextField
            value={password}
            onChangeText={setPassword}
            onSubmitEditing={signIn}
            autoComplete="current-password"
            secureTextEntry
            testID="login-password-input"
          />
        </FormField>
        {error !== null && (
          <Text style={styles.error} accessibilityRole="alert">
            {error}
          </Text>
        )}
        <Button
          label={t('i18nAuth.signIn')}
          size="large"
          disabled={!complete}
          loading={busy}
          onPress={signIn}
          focusVisibleRing
          testID="login-password-button"
        />
      </View>
    </ScrollView>
  );
}

/**
 * `flexGrow` lets the content fill the page, so that the panel is centred, yet grow beyond it and
 * scroll when space is short.
 */
const styles = StyleSheet.create((theme) => ({
  page: { flex: 1, backgroundColor: theme.colors.surface },
  content: { flexGrow: 1, alignItems: 'center', justifyContent: 'center', padding: ui.space[6] },
  panel: { width: '100%', maxWidth: ui.content.dialog, gap: ui.space[4] },
  name: { ...ui.type.display, ...Typography.logo(), color: theme.colors.text },
  title: { ...ui.type.title, ...semiBoldText(), color: theme.colors.text, marginBottom: ui.space[2] },
  error: { ...ui.type.secondary, color: theme.colors.textDestructive },
}));
