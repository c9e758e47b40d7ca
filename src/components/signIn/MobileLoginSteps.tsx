/** The inputs and buttons of the in-app sign-in. */

import { type ReactNode, useRef } from 'react';
import { type TextInput, View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { buildLandingPrivacyUrl, buildLandingTermsUrl } from '@/auth/account/authBrowser';
import { renderPresentationError } from '@/auth/account/presentationError';
import { ActivityIndicator } from '@/components/ui/ActivityIndicator';
import { Button } from '@/components/ui/Button';
import { CheckboxRow } from '@/components/ui/CheckboxRow';
import { FormField, TextField, type TextFieldProps } from '@/components/ui/FormField';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Surface } from '@/components/ui/Surface';
import { Text } from '@/components/ui/Text';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import type { MobileLogin } from './useMobileLogin';

const WECHAT_GREEN = '#07C160';
const WECHAT_LABEL = '#FFFFFF';

const AS_TYPED = { autoCapitalize: 'none', autoCorrect: false } as const;

type FormProps = { form: MobileLogin };

export function ServerAddressStep({ form: { server, locked } }: FormProps) {
  return (
    <FormField
      label={t('i18nAuth.serverAddress')}
      hint={t('i18nAuth.serverHint')}
      error={server.error === null ? undefined : renderPresentationError(server.error)}
    >
      <TextField
        {...AS_TYPED}
        value={server.draft}
        onChangeText={server.setDraft}
        onBlur={server.apply}
        editable={!locked}
        error={server.error}
        keyboardType="url"
        placeholder="https://server.example.com"
        testID="login-server-url-input"
      />
    </FormField>
  );
}

export function EmailStep({ form }: FormProps) {
  const field = useRef<TextInput>(null);
  const busy = form.busyAction !== null;
  const asking = form.step === 'email';
  const editable = asking && !busy;
  const changeEmail = () => {
    form.changeEmail(form.email);
    // Phones focus an input only after it has become editable again.
    requestAnimationFrame(() => field.current?.focus());
  };
  return (
    <FormField label={t('i18nAuth.email')}>
      <TextField
        {...AS_TYPED}
        ref={field}
        value={form.email}
        onChangeText={form.changeEmail}
        onSubmitEditing={() => asking && form.submit()}
        autoFocus={form.startsInEmail}
        onFocus={() => form.noteEmailFocus(true)}
        onBlur={() => form.noteEmailFocus(false)}
        blurOnSubmit={false}
        editable={editable}
        autoComplete="email"
        keyboardType="email-address"
        returnKeyType="next"
        placeholder="you@example.com"
        containerStyle={!editable && styles.dimmed}
        testID="login-email-input"
      />
      <View style={styles.below}>
        <Text style={styles.hint}>{t(asking ? 'i18nAuth.emailHint' : 'i18nAuth.emailConfirmed')}</Text>
        {asking ? (
          <ForgotPasswordLink form={form} />
        ) : (
          <Link label={t('i18nAuth.changeEmail')} disabled={busy} onPress={changeEmail} />
        )}
      </View>
    </FormField>
  );
}

export function PasswordStepFields({ form }: FormProps) {
  return (
    <FormField label={t('i18nAuth.password')}>
      <PasswordField
        form={form}
        autoComplete="current-password"
        placeholder={t('i18nAuth.enterPassword')}
        testID="login-password-input"
      />
      <View style={styles.below}>
        <ForgotPasswordLink form={form} />
      </View>
    </FormField>
  );
}

export function RegisterStepFields({ form }: FormProps) {
  const busy = form.busyAction !== null;
  return (
    <FormField label={t('i18nAuth.setPassword')}>
      <PasswordField
        form={form}
        autoComplete="new-password"
        placeholder={t('i18nAuth.passwordLength')}
        testID="register-password-input"
      />
      <View>
        <CheckboxRow
          label={t('i18nAuth.termsAccepted')}
          checked={form.termsAccepted}
          onChange={form.setTermsAccepted}
          disabled={busy}
        />
        <View style={styles.legal}>
          <Link
            label={t('i18nAuth.terms')}
            disabled={busy}
            onPress={() => form.openPage(buildLandingTermsUrl)}
          />
          <Link
            label={t('i18nAuth.privacy')}
            disabled={busy}
            onPress={() => form.openPage(buildLandingPrivacyUrl)}
          />
        </View>
      </View>
    </FormField>
  );
}

/** `providers` lists the names of those offered on the page, and may be empty. */
export function SocialStepNotice({ providers }: { providers: string }) {
  return (
    <NoticeBox title={t('i18nAuth.socialLogin')}>
      {providers ? t('i18nAuth.socialHint', { providers }) : t('i18nAuth.socialLinked')}
    </NoticeBox>
  );
}

export function NoticeBox({ title, children }: { title?: string; children: ReactNode }) {
  return (
    <Surface tone="muted" padding={3} style={styles.notice} testID="login-notice">
      {!!title && <Text style={styles.noticeTitle}>{title}</Text>}
      <Text style={styles.noticeText}>{children}</Text>
    </Surface>
  );
}

export function ProviderButtons({ form, wechat, google }: FormProps & { wechat: boolean; google: boolean }) {
  const { busyAction, locked } = form;
  return (
    <>
      <Text style={styles.sectionTitle}>{t('i18nAuth.otherMethods')}</Text>
      {wechat && (
        <Button
          label={t(busyAction === 'wechat' ? 'i18nAuth.openingWechat' : 'i18nAuth.wechatLogin')}
          leading={busyAction === 'wechat' && <ActivityIndicator size="small" color={WECHAT_LABEL} />}
          size="large"
          disabled={locked}
          onPress={form.signInWithWechat}
          style={styles.wechat}
          textStyle={styles.wechatLabel}
          testID="login-wechat-button"
        />
      )}
      {google && (
        <Button
          label={t(busyAction === 'google' ? 'i18nAuth.openingGoogle' : 'i18nAuth.googleLogin')}
          leading={busyAction === 'google' && <ActivityIndicator size="small" />}
          variant="secondary"
          size="large"
          disabled={locked}
          onPress={form.signInWithGoogle}
          focusVisibleRing
          testID="login-google-button"
        />
      )}
    </>
  );
}

function PasswordField({ form, ...field }: FormProps & TextFieldProps) {
  return (
    <TextField
      {...AS_TYPED}
      {...field}
      value={form.password}
      onChangeText={form.setPassword}
      onSubmitEditing={form.submit}
      blurOnSubmit={false}
      editable={form.busyAction === null}
      autoFocus
      secureTextEntry
      returnKeyType="go"
    />
  );
}

function ForgotPasswordLink({ form }: FormProps) {
  return (
    <Link
      label={t('i18nAuth.forgotPassword')}
      disabled={form.locked}
      onPress={form.forgotPassword}
      testID="mobile-forgot-password-entry"
    />
  );
}

function Link({
  label,
  ...press
}: {
  label: string;
  disabled: boolean;
  onPress: () => void;
  testID?: string;
}) {
  return (
    <PlainPressable {...press} hitSlop={ui.space[3]}>
      <Text style={styles.link}>{label}</Text>
    </PlainPressable>
  );
}

const styles = StyleSheet.create((theme) => ({
  dimmed: { opacity: 0.6 },
  below: { flexDirection: 'row', alignItems: 'flex-start', justifyContent: 'flex-end', gap: ui.space[4] },
  hint: { ...ui.type.caption, flex: 1, color: theme.colors.textSecondary },
  link: { ...ui.type.caption, ...semiBoldText(), color: theme.colors.ink.textLink },
  // Aligned with the label of the check box.
  legal: { flexDirection: 'row', flexWrap: 'wrap', columnGap: ui.space[4], paddingLeft: ui.space[8] },
  notice: { gap: ui.space[1], borderRadius: ui.radius.control },
  noticeTitle: { ...ui.type.bodySmall, ...semiBoldText(), color: theme.colors.text },
  noticeText: { ...ui.type.bodySmall, color: theme.colors.textSecondary },
  sectionTitle: { ...ui.type.caption, color: theme.colors.textSecondary, textAlign: 'center' },
  wechat: { backgroundColor: WECHAT_GREEN },
  wechatLabel: { color: WECHAT_LABEL },
}));
