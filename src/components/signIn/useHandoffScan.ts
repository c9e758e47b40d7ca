/** The phone's side of a hand-off. It claims a scanned code and waits for the computer's approval. */
import { useEffect, useRef, useState } from 'react';
import { type AuthContextValue, useAuth } from '@/auth/AuthContext';
import { getLocalMachineIdForAuth } from '@/auth/account/authBrowser';
import { HandoffClaimError, parseHandoffQr, startPhoneHandoff } from '@/auth/account/loginHandoff';
import { AbandonedSignIn } from '@/auth/account/presentationError';
import { QR_LOGIN_LIFETIME_MS, QR_LOGIN_POLL_INTERVAL_MS } from '@/auth/account/qrLogin';
import { secureRandomBytes } from '@/encryption/randomBytes';
import { Modal } from '@/modal';
import { publicFetch } from '@/net/publicFetch';
import { deviceName } from '@/platform/deviceName';
import { requireServerUrl, subscribeServerConfig } from '@/sync/server/serverConfig';
import { t } from '@/text';
import { failureWords } from '@/text/failureWords';
import { systemClock } from '@/utils/clock';
import { pause } from '@/utils/pause';

const REFUSAL_TEXTS = new Map<string, 'handoffExpired' | 'handoffClaimed'>([
  ['expired', 'handoffExpired'],
  ['not_found', 'handoffExpired'],
  ['already_claimed', 'handoffClaimed'],
]);

export function useHandoffScan(): { waiting: boolean; onScanned: (text: string) => void } {
  const { login } = useAuth();
  const [waiting, setWaiting] = useState(false);
  const running = useRef<AbortController>(null);

  useEffect(() => {
    const stop = () => running.current?.abort();
    // The tokens of one server must not be stored for another.
    const unsubscribe = subscribeServerConfig(stop);
    return () => {
      stop();
      unsubscribe();
    };
  }, []);

  const onScanned = (text: string) => {
    if (running.current) return;
    const code = parseHandoffQr(text);
    if (code === null)
      return Modal.alert(t('i18nAuth.handoffWrongCodeTitle'), t('i18nAuth.handoffWrongCode'));

    const attempt = new AbortController();
    running.current = attempt;
    setWaiting(true);
    signInByHandoff(code, attempt.signal, login)
      .catch((failure) => {
        if (!attempt.signal.aborted && !(failure instanceof AbandonedSignIn))
          Modal.alert(t('i18nAuth.loginFailed'), refusalText(failure));
      })
      .finally(() => {
        running.current = null;
        setWaiting(false);
      });
  };

  return { waiting, onScanned };
}

async function signInByHandoff(code: string, signal: AbortSignal, login: AuthContextValue['login']) {
  const server = requireServerUrl();
  const machineId = await getLocalMachineIdForAuth();
  const { poll } = await startPhoneHandoff({
    server,
    code,
    deviceName: deviceName(),
    machineId,
    randomBytes: secureRandomBytes,
    fetch: publicFetch,
  });

  const claimedAt = systemClock.now();
  while (systemClock.now() - claimedAt <= QR_LOGIN_LIFETIME_MS) {
    await pause(QR_LOGIN_POLL_INTERVAL_MS, signal);
    if (signal.aborted) return;
    // If this fails, the next poll tries again.
    const result = await poll().catch(() => null);
    if (signal.aborted) return;
    if (result?.state === 'authorized') return login(result.session, { machineId });
    if (result?.state === 'error') throw new Error(result.message);
    if (result?.state === 'expired') break;
  }
  throw new HandoffClaimError('expired');
}

function refusalText(failure: unknown): string {
  const key = failure instanceof HandoffClaimError && REFUSAL_TEXTS.get(failure.reason);
  return key ? t(`i18nAuth.${key}`) : failureWords(failure);
}
