/** The sign-in within the app, for phones and for editions that support only email and password. */
import { router } from 'expo-router';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { Button } from '@/components/ui/Button';
import { privateDeployment, socialLoginAllowed } from '@/config/editionFeatures';
import { browserOAuthLoginAllowed } from '@/config/storefrontPolicy';
import { canScanCodes } from '@/platform/codeCamera';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { useGoogleLoginOffered } from './googleOffer';
import { HandoffScanLogin } from './HandoffScanLogin';
import {
  EmailStep,
  NoticeBox,
  PasswordStepFields,
  ProviderButtons,
  RegisterStepFields,
  ServerAddressStep,
  SocialStepNotice,
} from './MobileLoginSteps';
import { RegionSelector } from './RegionSelector';
import { SignInFailure } from './SignInFailure';
import { SignInFrame, SignInHeading } from './SignInFrame';
import { type MobileLogin, useMobileLogin } from './useMobileLogin';
import { useWechatLoginOffered } from './useWechatLoginOffered';

const PANEL_MAX_WIDTH = 460;

const MAIN_BUTTONS = {
  email: { label: 'i18nAuth.continue', action: 'check-email', testID: 'login-continue-button' },
  password: { label: 'i18nAuth.signIn', action: 'login', testID: 'login-password-button' },
  register: { label: 'i18nAuth.createAccount', action: 'register', testID: 'login-register-button' },
} as const;

export type MobileLoginPageProps = {
  title?: string;
  subtitle?: string;
  /** Label of the button that signs in with the password. */
  buttonTitle?: string;
  eyebrow?: string;
};

export function MobileLoginPage(props: MobileLoginPageProps) {
  return (
    <SignInFrame maxWidth={PANEL_MAX_WIDTH} testID="mobile-login-page">
      {/* The form has its own state, so that typing doesn't render the frame. */}
      <LoginForm {...props} />
    </SignInFrame>
  );
}

function LoginForm({ title, subtitle, buttonTitle, eyebrow }: MobileLoginPageProps) {
  const form = useMobileLogin();
  const { step, server, error, notice } = form;
  const wechat = useWechatLoginOffered();
  const google = useGoogleLoginOffered() && browserOAuthLoginAllowed();
  const providers = [wechat && t('settings.wechat'), google && 'Google']
    .filter(Boolean)
    .join(t('i18nAuth.providerSeparator'));

  const offersProviders = socialLoginAllowed() && providers !== '';
  const offersScan = !privateDeployment() && canScanCodes();

  return (
    <>
      <SignInHeading
        eyebrow={eyebrow ?? t('i18nAuth.accountLogin')}
        title={title ?? t('i18nAuth.signIn')}
        subtitle={
          subtitle ?? (providers ? t('i18nAuth.providerHint', { providers }) : t('i18nAuth.emailContinue'))
        }
      />
      {server.shown ? <ServerAddressStep form={form} /> : <RegionSelector onSelect={form.switchRegion} />}
      <EmailStep form={form} />
      {step === 'password' && <PasswordStepFields form={form} />}
      {step === 'register' && <RegisterStepFields form={form} />}
      {step === 'social' && <SocialStepNotice providers={providers} />}
      {error !== null && (
        <SignInFailure
          error={error}
          onSwitchRegion={form.switchRegion}
          diagnosticTestID="mobile-login-network-diagnostic"
        />
      )}
      {notice !== null && <NoticeBox>{t(`i18nAuth.${notice}`)}</NoticeBox>}
      <MainButton form={form} passwordLabel={buttonTitle} />
      {(offersProviders || offersScan || !server.shown) && (
        <View style={styles.otherWays}>
          {offersProviders && <ProviderButtons form={form} wechat={wechat} google={google} />}
          {offersScan && <HandoffScanLogin disabled={form.locked} />}
          {!server.shown && (
            <Button
              label={t('i18nAuth.configureCustomServer')}
              variant="ghost"
              size="compact"
              onPress={() => router.push('/server')}
              focusVisibleRing
              testID="login-custom-server-entry"
            />
          )}
        </View>
      )}
    </>
  );
}

function MainButton({ form, passwordLabel }: { form: MobileLogin; passwordLabel?: string }) {
  if (form.step === 'social') return null;
  const { label, action, testID } = MAIN_BUTTONS[form.step];
  return (
    <Button
      label={(form.step === 'password' && passwordLabel) || t(label)}
      size="large"
      disabled={form.locked || !form.canSubmit}
      loading={form.busyAction === action}
      onPress={form.submit}
      focusVisibleRing
      testID={testID}
    />
  );
}

const styles = StyleSheet.create((theme) => ({
  otherWays: {
    gap: ui.space[3],
    paddingTop: ui.space[5],
    borderTopWidth: StyleSheet.hairlineWidth,
    borderTopColor: theme.colors.divider,
  },
}));
