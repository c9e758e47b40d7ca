/** The in-app sign-in. It begins with the email address, and the server decides what is needed next. */
import { useEffect, useRef, useState } from 'react';
import { useAuth } from '@/auth/AuthContext';
import { buildLandingForgotPasswordUrl, loginWithBrowserOAuth } from '@/auth/account/authBrowser';
import { checkEmailInput } from '@/auth/account/emailInput';
import {
  checkEmailAccount,
  loginWithPassword,
  registerWithPassword,
  requestPasswordReset,
} from '@/auth/account/emailSignIn';
import {
  AbandonedSignIn,
  LocalizedAuthError,
  type PresentationError,
  renderPresentationError,
  toPresentationError,
} from '@/auth/account/presentationError';
import { serverBoundSignIn } from '@/auth/account/serverBoundSignIn';
import { switchOfficialRegion } from '@/auth/account/signInChoices';
import { signInWithWechat } from '@/auth/account/wechatSignIn';
import type { AuthTokens } from '@/auth/credentials';
import { privateDeployment } from '@/config/editionFeatures';
import type { OfficialRegion } from '@/config/officialClouds';
import { Modal } from '@/modal';
import { endedDuringSignIn } from '@/platform/signInBrowser';
import { subscribeServerConfig } from '@/sync/server/serverConfig';
import { t } from '@/text';
import { describeError, trackEvent } from '@/track/tracking';
import { elapsedSince } from '@/utils/clock';
import { openExternalUrl } from '@/utils/openExternalUrl';
import { useServerAddressField } from './useServerAddressField';

const PASSWORD_MIN_LENGTH = 8;
/** Whoever has typed nothing for this long is taken to have finished. */
const TYPING_PAUSE_MS = 500;

export type MobileLoginStep = 'email' | 'password' | 'register' | 'social';
export type MobileLogin = ReturnType<typeof useMobileLogin>;

type Action = 'check-email' | 'login' | 'register' | 'reset-password' | 'google' | 'wechat';
type FailureTitle = 'cannotContinue' | 'loginFailed' | 'registerFailed' | 'openLinkFailed';
type Notice = 'emailSent' | 'passwordResetEmailSent';

/** The email as it was typed when the server changed, since that mounts the whole app anew. */
let kept: { email: string; isFocused: boolean } | null = null;

export function useMobileLogin() {
  const { login } = useAuth();
  const typedAt = useRef(0);
  const isEmailFocused = useRef(false);
  const server = useServerAddressField(async () => {
    while (isEmailFocused.current && elapsedSince(typedAt.current) < TYPING_PAUSE_MS) {
      await new Promise((resolve) => setTimeout(resolve, TYPING_PAUSE_MS));
    }
  });
  const [step, setStep] = useState<MobileLoginStep>('email');
  const [{ email: keptEmail, isFocused: startsInEmail }] = useState(
    () => kept ?? { email: '', isFocused: false },
  );
  const [email, setEmail] = useState(keptEmail);
  const [password, setPassword] = useState('');
  const [termsAccepted, setTermsAccepted] = useState(false);
  const [error, setError] = useState<PresentationError | null>(() =>
    endedDuringSignIn && !kept ? new LocalizedAuthError('interrupted') : null,
  );
  const [notice, setNotice] = useState<Notice | null>(null);
  const [busyAction, setBusyAction] = useState<Action | null>(null);
  // A ref, because two quick presses can happen before the next render.
  const running = useRef(false);

  useEffect(() => {
    kept = null;
    return subscribeServerConfig(() => {
      kept = { email, isFocused: isEmailFocused.current };
    });
  }, [email]);

  const clearMessages = () => {
    setError(null);
    setNotice(null);
  };

  const goTo = (next: MobileLoginStep) => {
    setStep(next);
    setPassword('');
    setTermsAccepted(false);
  };

  const report = (title: FailureTitle, problem: PresentationError) => {
    setError(problem);
    Modal.alert(t(`i18nAuth.${title}`), renderPresentationError(problem));
  };

  const reportAs = (title: FailureTitle) => (failure: unknown) => {
    if (!(failure instanceof AbandonedSignIn)) report(title, toPresentationError(failure));
  };

  const announce = (sent: Notice) => {
    setNotice(sent);
    Modal.alert(t('i18nAuth.checkInbox'), t(`i18nAuth.${sent}`));
  };

  const run = async (action: Action, title: FailureTitle, work: () => Promise<unknown>) => {
    if (running.current) return;
    // On phones, pressing a button doesn't blur the server field. A changed address must be applied first, so
    // that nothing is sent to the previous server.
    if (server.isPending()) return server.apply();
    running.current = true;
    setBusyAction(action);
    clearMessages();
    await work().catch(reportAs(title));
    running.current = false;
    setBusyAction(null);
  };

  /** Calls `work` with the typed address if it is valid. */
  const runWithAddress = (action: Action, work: (address: string) => Promise<unknown>) =>
    run(action, 'cannotContinue', async () => {
      if (email.trim() === '') return report('cannotContinue', { key: 'i18nAuth.forgotPasswordEnterEmail' });
      const verdict = checkEmailInput(email);
      if (!verdict.ok) return report('cannotContinue', verdict.error);
      setEmail(verdict.email);
      await work(verdict.email);
    });

  const checkEmail = () =>
    runWithAddress('check-email', (address) =>
      serverBoundSignIn(
        () => checkEmailAccount(address),
        ({ exists, hasPassword }) => goTo(!exists ? 'register' : hasPassword ? 'password' : 'social'),
      ),
    );

  const signInBy = (method: 'password' | 'wechat', ask: () => Promise<AuthTokens | null>) =>
    run(method === 'password' ? 'login' : method, 'loginFailed', async () => {
      const signedIn = await serverBoundSignIn(ask, login).catch(trackedAs('auth.login', { method }));
      if (signedIn) trackEvent({ name: 'auth.login', ok: true, props: { method } });
    });

  const register = () =>
    run('register', 'registerFailed', () =>
      serverBoundSignIn(
        () => registerWithPassword(email, password),
        (tokens) => {
          trackEvent({ name: 'auth.register', ok: true });
          announce('emailSent');
          // The account exists by now, so only the sign-in can still fail, and the next attempt must be a
          // sign-in too.
          setStep('password');
          return login(tokens).catch(trackedAs('auth.register')).catch(reportAs('loginFailed'));
        },
      ).catch(trackedAs('auth.register')),
    );

  const openPage = (buildUrl: () => string) => {
    clearMessages();
    const open = async () => openExternalUrl(buildUrl());
    return open().catch(reportAs('openLinkFailed'));
  };

  const canSubmit = step === 'email' ? email.trim() !== '' : password.length >= PASSWORD_MIN_LENGTH;

  return {
    server,
    step,
    email,
    /** Whether the user was typing the email when the form was mounted anew. */
    startsInEmail,
    noteEmailFocus: (isFocused: boolean) => {
      isEmailFocused.current = isFocused;
    },
    password,
    termsAccepted,
    error,
    notice,
    busyAction,
    /** Whether no request may start, because one is running or the server is about to change. */
    locked: busyAction !== null || server.applying,
    canSubmit,
    setPassword,
    setTermsAccepted,
    openPage,

    changeEmail(text: string) {
      typedAt.current = Date.now();
      setEmail(text);
      clearMessages();
      goTo('email');
    },

    /** The main action of the current step. */
    async submit() {
      if (!canSubmit) return;
      if (step === 'email') await checkEmail();
      else if (step === 'password') await signInBy('password', () => loginWithPassword(email, password));
      else if (step === 'register') await register();
    },

    forgotPassword: () =>
      privateDeployment()
        ? runWithAddress('reset-password', (address) =>
            serverBoundSignIn(
              () => requestPasswordReset(address).then(() => 'passwordResetEmailSent' as const),
              announce,
            ),
          )
        : openPage(() => buildLandingForgotPasswordUrl(email)),

    signInWithWechat: () => signInBy('wechat', signInWithWechat),

    signInWithGoogle: () =>
      run('google', 'loginFailed', () =>
        serverBoundSignIn(() => loginWithBrowserOAuth({ provider: 'google' }), login),
      ),

    switchRegion(region: OfficialRegion) {
      clearMessages();
      switchOfficialRegion(region);
    },
  };
}

/** Tracks a failure and rethrows it. */
function trackedAs(name: string, props?: Record<string, string>) {
  return (failure: unknown): never => {
    trackEvent({ name, ok: false, error: describeError(failure), props });
    throw failure;
  };
}
