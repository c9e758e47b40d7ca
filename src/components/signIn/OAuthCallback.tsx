/** The page to which the server redirects after a sign-in on the web. It completes the sign-in. */
import { router } from 'expo-router';
import { useEffect, useRef, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { type AuthContextValue, useAuth } from '@/auth/AuthContext';
import { exchangeOAuthCodeForToken } from '@/auth/account/authBrowser';
import {
  AbandonedSignIn,
  type PresentationError,
  renderPresentationError,
  toPresentationError,
} from '@/auth/account/presentationError';
import { serverBoundSignIn } from '@/auth/account/serverBoundSignIn';
import {
  consumeWebOAuthAttempt,
  readCallbackParams,
  verifyWebOAuthCallback,
  WEB_OAUTH_CLIENT_ID,
  webOAuthRedirectUri,
} from '@/auth/account/webOAuth';
import { RoundButton } from '@/components/ui/RoundButton';
import { ScreenScroll } from '@/components/ui/ScreenScroll';
import { FailureText } from '@/components/ui/StatusText';
import { pageOrigin } from '@/platform/runningApp';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { SignInProgress } from './SignInProgress';

export function OAuthCallback() {
  const auth = useAuth();
  const [error, setError] = useState<PresentationError | null>(null);
  // A second run would fail, since the attempt can be used only once.
  const started = useRef(false);

  useEffect(() => {
    const origin = pageOrigin();
    if (started.current || origin === null) return;
    started.current = true;
    finishSignIn(origin, auth).then(
      (returnTo) => router.dismissTo(returnTo),
      (failure: unknown) => {
        if (failure instanceof AbandonedSignIn) router.dismissTo('/');
        else setError(toPresentationError(failure));
      },
    );
  }, [auth]);

  return (
    <ScreenScroll center style={styles.page} testID="oauth-callback">
      {error === null ? (
        <SignInProgress />
      ) : (
        <View style={styles.failure}>
          <FailureText color="textDestructive" style={styles.words}>
            {renderPresentationError(error)}
          </FailureText>
          <RoundButton
            title={t('i18nAuth.loginAgain')}
            onPress={() => router.dismissTo('/')}
            testID="oauth-callback-again"
          />
        </View>
      )}
    </ScreenScroll>
  );
}

/** Resolves with the route to open next. */
async function finishSignIn(origin: string, { isAuthenticated, login }: AuthContextValue): Promise<string> {
  const { state, returnTo } = consumeWebOAuthAttempt();
  // The sign-in has already succeeded, and the page was reloaded. This happens if another account was signed
  // in before.
  if (state === null && isAuthenticated) return returnTo;
  const verdict = verifyWebOAuthCallback(readCallbackParams(new URLSearchParams(location.search)), state);
  if (verdict.kind === 'error') throw verdict.error;
  await serverBoundSignIn(
    () => exchangeOAuthCodeForToken(verdict.code, webOAuthRedirectUri(origin), WEB_OAUTH_CLIENT_ID),
    login,
  );
  return returnTo;
}

const styles = StyleSheet.create((theme) => ({
  page: { backgroundColor: theme.colors.groupped.background },
  failure: { alignItems: 'center', gap: ui.space[4], padding: ui.space[6] },
  words: { ...ui.type.body, textAlign: 'center' },
}));
