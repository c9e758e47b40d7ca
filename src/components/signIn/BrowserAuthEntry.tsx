/** The sign-in screen. It replaces every screen that requires an account until the user has signed in. */
import { shouldUseInAppLogin } from '@/auth/account/signInChoices';
import { LoadErrorState } from '@/components/ui/LoadErrorState';
import { onDemand } from '@/components/ui/onDemand';
import { socialLoginAllowed } from '@/config/editionFeatures';
import { reloadApp } from '@/platform/reloadApp';
import { platformName } from '@/platform/runningApp';
import { t } from '@/text';
import { BrowserSignInForm, type SignInTexts } from './BrowserSignInForm';
import { SignInFrame } from './SignInFrame';
import { SignInProgress } from './SignInProgress';
import { useLandingSignIn } from './useLandingSignIn';

// Most browsers never need this page.
const MobileLoginPage = onDemand<SignInTexts>(() =>
  import('./MobileLoginPage').then(
    (module) => module.MobileLoginPage,
    (error: unknown) => () => <LoadErrorState error={error} onRetry={reloadApp} />,
  ),
);

/**
 * Shows progress while a session from the landing page is being adopted, and a form otherwise.
 * Texts that the caller leaves out get a translated default, but an empty string is kept, since
 * `??` replaces only null and undefined.
 */
export function BrowserAuthEntry({ title, subtitle, buttonTitle }: Partial<SignInTexts>) {
  const adoptingLandingSession = useLandingSignIn();
  if (adoptingLandingSession) {
    return (
      <SignInFrame testID="landing-sign-in">
        <SignInProgress />
      </SignInFrame>
    );
  }
  // Both forms take the same texts, so they can be swapped here. `MobileLoginPage` is loaded only
  // when it is chosen, and if that fails, an error with a retry that reloads the app takes its
  // place.
  const Form = shouldUseInAppLogin(platformName(), socialLoginAllowed())
    ? MobileLoginPage
    : BrowserSignInForm;
  return (
    <Form
      title={title ?? t('i18nAuth.signIn')}
      subtitle={subtitle ?? t('i18nAuth.mobileHint')}
      buttonTitle={buttonTitle ?? t('i18nAuth.signIn')}
    />
  );
}
