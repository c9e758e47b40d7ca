/** The state and actions of the form that signs in by the browser. */
import { useEffect, useRef, useState } from 'react';
import { useAuth } from '@/auth/AuthContext';
import { buildLandingForgotPasswordUrl, loginWithBrowserOAuth } from '@/auth/account/authBrowser';
import {
  AbandonedSignIn,
  type PresentationError,
  renderPresentationError,
  toPresentationError,
} from '@/auth/account/presentationError';
import { serverBoundSignIn } from '@/auth/account/serverBoundSignIn';
import { switchOfficialRegion } from '@/auth/account/signInChoices';
import type { OfficialRegion } from '@/config/officialClouds';
import { Modal } from '@/modal';
import { t } from '@/text';
import { openExternalUrl } from '@/utils/openExternalUrl';

type Way = 'browser' | 'google';

export function useBrowserSignIn() {
  const { login } = useAuth();
  const [running, setRunning] = useState<Way | null>(null);
  const [error, setError] = useState<PresentationError | null>(null);
  // A ref, because the user may press again before the buttons render as disabled.
  const attempt = useRef<AbortController | null>(null);

  useEffect(() => () => attempt.current?.abort(), []);

  const report = (title: string, failure: unknown) => {
    const presentationError = toPresentationError(failure);
    setError(presentationError);
    Modal.alert(title, renderPresentationError(presentationError));
  };

  const signIn = async (way: Way) => {
    if (attempt.current) return;
    attempt.current = new AbortController();
    const options = { provider: way === 'google' ? way : undefined, signal: attempt.current.signal };
    setRunning(way);
    setError(null);
    await serverBoundSignIn(() => loginWithBrowserOAuth(options), login).catch((failure: unknown) => {
      if (!(failure instanceof AbandonedSignIn)) report(t('i18nAuth.loginFailed'), failure);
    });
    attempt.current = null;
    setRunning(null);
  };

  const openResetPage = async () => {
    setError(null);
    try {
      await openExternalUrl(buildLandingForgotPasswordUrl());
    } catch (failure) {
      report(t('i18nAuth.openLinkFailed'), failure);
    }
  };

  const switchRegion = (region: OfficialRegion) => {
    setError(null);
    switchOfficialRegion(region);
  };

  return { running, error, signIn, cancel: () => attempt.current?.abort(), openResetPage, switchRegion };
}
