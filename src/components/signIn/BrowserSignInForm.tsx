/*
 * Offers sign-in through the browser, through Google where it is offered, or with a QR code, which
 * replaces the rest of the form below the region selector. `useBrowserSignIn` holds the running
 * attempt and its error, and the buttons, the waiting notice and the failure message all follow
 * from these two. Whether the code is shown is kept apart, in `useQrShown`, because it has to
 * outlast a change of server that mounts the app anew.
 */
import { router } from 'expo-router';
import { use, useEffect, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { Button, type ButtonProps } from '@/components/ui/Button';
import { touchGap } from '@/components/ui/hitArea';
import { Text } from '@/components/ui/Text';
import { useCloseOnBack } from '@/hooks/useCloseOnBack';
import { useScreenInFront } from '@/hooks/useScreenActive';
import { subscribeServerConfig } from '@/sync/server/serverConfig';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { isTauri } from '@/utils/tauri';
import { useGoogleLoginOffered } from './googleOffer';
import { QrLoginPanel } from './QrLoginPanel';
import { RegionSelector } from './RegionSelector';
import { SignInFailure } from './SignInFailure';
import { LeaveSignIn, SignInFrame, SignInHeading } from './SignInFrame';
import { useBrowserSignIn } from './useBrowserSignIn';

export type SignInTexts = { title: string; subtitle: string; buttonTitle: string };

/** The sign-in form of desktops and web pages. The password is entered on the server's own page, and never here. */
export function BrowserSignInForm({ title, subtitle, buttonTitle }: SignInTexts) {
  // `running` names the way in progress, `browser` or `google`, and is null when there is none.
  // Retrying after an error goes through `browser`, whichever way failed.
  const { running, error, signIn, cancel, openResetPage, switchRegion } = useBrowserSignIn();
  const googleOffered = useGoogleLoginOffered();
  const [qrShown, setQrShown] = useQrShown();
  // The page for the choice of a server lies over the form, and Back closes that first.
  const isInFront = useScreenInFront();
  // Back returns from the code to the form only while this screen is in front. With null, this
  // form has nothing to close.
  useCloseOnBack(qrShown && isInFront ? () => setQrShown(false) : null);
  const eyebrow = t('i18nAuth.accountLogin');
  // While one way runs, all three large buttons are disabled, so no second attempt can start
  // beside it. Only the button of the running way shows that it is loading. The cancel button
  // doesn't use these props and stays usable.
  const action = { size: 'large', disabled: running !== null, focusVisibleRing: true } as const;

  return (
    <SignInFrame testID="browser-oauth-entry">
      <RegionSelector onSelect={switchRegion} />
      {qrShown ? (
        <>
          <SignInHeading eyebrow={eyebrow} title={t('i18nAuth.qrLoginTitle')} />
          <QrLoginPanel onBack={() => setQrShown(false)} />
        </>
      ) : (
        <>
          <SignInHeading eyebrow={eyebrow} title={title} subtitle={subtitle} />
          <View style={styles.actions}>
            <Button
              {...action}
              label={buttonTitle}
              loading={running === 'browser'}
              onPress={() => signIn('browser')}
              testID="login-primary-button"
            />
            {googleOffered && (
              <Button
                {...action}
                variant="secondary"
                label={t(running === 'google' ? 'i18nAuth.openingGoogle' : 'i18nAuth.googleLogin')}
                loading={running === 'google'}
                onPress={() => signIn('google')}
                testID="login-google-button"
              />
            )}
            <Button
              {...action}
              variant="secondary"
              label={t('i18nAuth.qrLoginEntry')}
              onPress={() => setQrShown(true)}
              testID="login-qr-entry"
            />
          </View>
          {/* The desktop app doesn't notice when the user closes the browser's tab. */}
          {running !== null && isTauri() && (
            <View style={styles.waiting}>
              <Text style={styles.waitingText} role="status">
                {t('i18nAuth.continueInBrowser')}
              </Text>
              <Button
                label={t('common.cancel')}
                variant="secondary"
                size="compact"
                onPress={cancel}
                focusVisibleRing
                testID="login-cancel-button"
              />
            </View>
          )}
          {error !== null && (
            <SignInFailure
              error={error}
              onRetry={() => signIn('browser')}
              onSwitchRegion={switchRegion}
              diagnosticTestID="login-network-diagnostic"
            />
          )}
          <View style={styles.footer}>
            <FooterLink
              label={t('i18nAuth.forgotPassword')}
              onPress={openResetPage}
              testID="login-forgot-password-entry"
            />
            <FooterLink
              label={t('i18nAuth.configureCustomServer')}
              onPress={() => router.push('/server')}
              testID="login-custom-server-entry"
            />
          </View>
        </>
      )}
    </SignInFrame>
  );
}

type Place = 'own screen' | 'other screen';

/** Where the code was shown when the server changed, since that mounts the whole app anew. */
let keptPlace: Place | null = null;

/**
 * Works like `useState(false)`, except that a code on screen when the server changes is shown
 * again after the remount. For example, a change with the code on its own screen stores `own
 * screen`. The home's form then mounts as `other screen`, stays closed and leaves the value alone,
 * and the form on its own screen opens with the code and clears it.
 */
function useQrShown() {
  // Below a form with a screen of its own, the home has another one.
  const place: Place = use(LeaveSignIn) ? 'own screen' : 'other screen';
  // The initial state only reads `keptPlace`. Clearing it here would lose it when React calls the
  // initialiser twice or discards a render.
  const [isShown, setIsShown] = useState(() => keptPlace === place);
  useEffect(() => {
    // Used up once the matching form has mounted, so that a later visit starts with the ordinary
    // form.
    if (keptPlace === place) keptPlace = null;
    if (!isShown) return;
    // Subscribed only while the code is shown, so a change of server made from the ordinary form
    // stores nothing. The returned function ends the subscription when the code is closed or the
    // form unmounts.
    return subscribeServerConfig(() => {
      keptPlace = place;
    });
  }, [place, isShown]);
  return [isShown, setIsShown] as const;
}

/**
 * The fixed props come after the spread ones, so a caller can't override the look that the
 * footer's links share.
 */
function FooterLink(props: Pick<ButtonProps, 'label' | 'onPress' | 'testID'>) {
  return <Button {...props} variant="ghost" size="compact" textStyle={styles.link} focusVisibleRing />;
}

/**
 * The footer's links wrap onto a second row when they don't fit side by side, and `rowGap` takes
 * effect only then.
 */
const styles = StyleSheet.create((theme) => ({
  actions: { gap: ui.space[3] },
  waiting: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[3],
    padding: ui.space[3],
    borderRadius: ui.radius.control,
    backgroundColor: theme.colors.surfaceHigh,
  },
  waitingText: { ...ui.type.secondary, flex: 1, color: theme.colors.textSecondary },
  footer: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    rowGap: touchGap(ui.control.compact, 0),
    justifyContent: 'center',
    marginHorizontal: -ui.space[4],
    marginBottom: -ui.space[2],
  },
  link: { color: theme.colors.textSecondary },
}));
