/** Signs in by a code that another device approves. There is one attempt at a time, and each belongs to one server. */
import { useEffect, useEffectEvent, useState } from 'react';
import { type AuthContextValue, useAuth } from '@/auth/AuthContext';
import { getLocalMachineIdForAuth } from '@/auth/account/authBrowser';
import { AbandonedSignIn } from '@/auth/account/presentationError';
import {
  createQrLoginRequest,
  QR_LOGIN_LIFETIME_MS,
  QR_LOGIN_POLL_INTERVAL_MS,
  sendQrLoginRequest,
} from '@/auth/account/qrLogin';
import { secureRandomBytes } from '@/encryption/randomBytes';
import { requireServerUrl, subscribeServerConfig } from '@/sync/server/serverConfig';
import { systemClock } from '@/utils/clock';
import { asError, errorText } from '@/utils/errorText';
import { pause } from '@/utils/pause';

export type QrLoginState = {
  state: 'starting' | 'waiting' | 'signing-in' | 'expired' | 'error';
  qrData?: string;
  /** The failure's own message, from which the cause of a network failure is diagnosed. */
  error?: string;
};

const STARTING: QrLoginState = { state: 'starting' };

export function useQrLogin(): QrLoginState & { restart: () => void } {
  const { login } = useAuth();
  const signIn = useEffectEvent(login);
  const [shown, setShown] = useState(STARTING);
  const [attempts, setAttempts] = useState(0);
  const restart = () => setAttempts((count) => count + 1);

  // biome-ignore lint/correctness/useExhaustiveDependencies: each change of the counter starts a new attempt
  useEffect(() => {
    const attempt = new AbortController();
    const { signal } = attempt;
    const show = (state: QrLoginState) => {
      if (!signal.aborted) setShown(state);
    };
    void runAttempt(signal, show, (...tokens) => signIn(...tokens));
    const unsubscribe = subscribeServerConfig(() => {
      // This must not wait for the next render, since tokens that arrive until then belong to the previous
      // server.
      attempt.abort();
      setAttempts((count) => count + 1);
    });
    return () => {
      attempt.abort();
      unsubscribe();
    };
  }, [attempts]);

  return { ...shown, restart };
}

async function runAttempt(
  signal: AbortSignal,
  show: (state: QrLoginState) => void,
  login: AuthContextValue['login'],
): Promise<void> {
  const startedAt = systemClock.now();
  const request = createQrLoginRequest(secureRandomBytes);
  const { qrData } = request;
  show(STARTING);
  try {
    const server = requireServerUrl();
    const machineId = await getLocalMachineIdForAuth();
    const send = () => sendQrLoginRequest(server, request, machineId);
    const registered = await send();
    if (registered.state === 'error') throw new Error(registered.message);
    show({ state: 'waiting', qrData });

    for (;;) {
      await pause(QR_LOGIN_POLL_INTERVAL_MS, signal);
      if (signal.aborted) return;
      if (systemClock.now() - startedAt > QR_LOGIN_LIFETIME_MS) return show({ state: 'expired', qrData });
      // A failed poll or sign-in doesn't end the attempt, since the next poll tries again.
      const result = await send().catch(() => null);
      if (signal.aborted) return;
      if (result?.state === 'error') throw new Error(result.message);
      if (result?.state === 'expired') return show({ state: 'expired', qrData });
      if (result?.state === 'requested') show({ state: 'waiting', qrData });
      if (result?.state === 'authorized') {
        show({ state: 'signing-in', qrData });
        const failure = await login(result.session, { machineId }).catch((error: unknown) => asError(error));
        if (!failure) return;
        // The code is used up, though the user then chose not to sign in.
        if (failure instanceof AbandonedSignIn) return show({ state: 'expired', qrData });
      }
    }
  } catch (error) {
    show({ state: 'error', qrData, error: errorText(error) });
  }
}
