/** The routes that show only the sign-in, each with its own texts. */
import { router, useIsFocused, usePathname } from 'expo-router';
import { useEffect } from 'react';
import { useAuth } from '@/auth/AuthContext';
import { keepPlaceAcrossServerChange } from '@/components/navigation/keptPlace';
import { PRODUCT_NAME } from '@/config/branding';
import { managedModelsOffered } from '@/config/editionFeatures';
import { moneySurfaceVisible } from '@/config/storefrontPolicy';
import { subscribeServerConfig } from '@/sync/server/serverConfig';
import { t } from '@/text';
import { BrowserAuthEntry } from './BrowserAuthEntry';
import { LeaveSignIn } from './SignInFrame';

export function Login() {
  return (
    <SignInScreen title={t('i18nAuth.signUpTitle')} subtitle={t(productHint(), { product: PRODUCT_NAME })} />
  );
}

export function Restore() {
  return <SignInScreen title={t('i18nAuth.restore')} subtitle={t('i18nAuth.restoreHint')} />;
}

export function RestoreManual() {
  return <SignInScreen title={t('i18nAuth.restore')} subtitle={t('i18nAuth.restoreManualHint')} />;
}

/** Closes when the user has signed in. */
function SignInScreen(texts: { title: string; subtitle: string }) {
  const { isAuthenticated } = useAuth();
  const path = usePathname();
  const focused = useIsFocused();
  useEffect(() => {
    if (isAuthenticated && focused) leave();
  }, [isAuthenticated, focused]);

  // A user who chooses another region continues the sign-in there.
  useEffect(() => {
    if (focused) return subscribeServerConfig(() => keepPlaceAcrossServerChange(path));
  }, [focused, path]);

  return (
    <LeaveSignIn value={leave}>
      <BrowserAuthEntry {...texts} />
    </LeaveSignIn>
  );
}

function leave(): void {
  if (router.canGoBack()) router.back();
  else router.replace('/');
}

function productHint() {
  if (!managedModelsOffered()) return 'i18nAuth.productMobileHint';
  return moneySurfaceVisible() ? 'i18nAuth.productPaidHint' : 'i18nAuth.productSyncHint';
}
