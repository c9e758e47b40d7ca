import { useEffect, useEffectEvent, useState } from 'react';
import { type AuthContextValue, useAuth } from '@/auth/AuthContext';
import { normalizeOAuthResponse } from '@/auth/account/authBrowser';
import { adoptConsoleSession, readLandingSession } from '@/auth/account/consoleSession';
import { authTrace } from '@/auth/authLog';
import { replacesAccount } from '@/auth/signInOut';
import { hasSignedOut } from '@/auth/signOutMark';
import { getServerUrl, isWebDeployment } from '@/sync/server/serverConfig';
import { errorText } from '@/utils/errorText';

/** There is one attempt for each load of the page, even if several screens request it. */
let adoption: Promise<void> | undefined;
let over = false;

/** Signs in with the session of the site's landing pages, if there is one. Returns true while that is under way. */
export function useLandingSignIn(): boolean {
  const { isAuthenticated, login } = useAuth();
  const [adopting, setAdopting] = useState(() => !isAuthenticated && mayAdopt());

  const start = useEffectEvent(() => {
    void adoptOnce(login).then(() => setAdopting(false));
  });
  useEffect(() => {
    if (adopting) start();
  }, [adopting]);

  return adopting;
}

/** The landing tokens belong to the site, which is the app's server only in a web deployment. */
function mayAdopt(): boolean {
  if (over || !isWebDeployment() || hasSignedOut()) return false;
  const { accessToken, refreshToken } = readLandingSession();
  return Boolean(accessToken || refreshToken);
}

function adoptOnce(login: AuthContextValue['login']): Promise<void> {
  adoption ??= adopt(login);
  return adoption;
}

/** This runs without being requested, so a failure isn't reported: the sign-in form appears instead. */
async function adopt(login: AuthContextValue['login']): Promise<void> {
  try {
    const result = await adoptConsoleSession(getServerUrl());
    if (result.kind === 'failed') throw new Error(result.reason);
    if (result.kind === 'none') return;
    const tokens = normalizeOAuthResponse(result.payload);
    // An expired sign-in leaves its drafts and unsent messages on the device. Only the user may give them up.
    if (tokens && !replacesAccount(tokens)) await login(tokens, { machineId: result.machineId });
  } catch (failure) {
    authTrace(`[auth] landing session not adopted: ${errorText(failure)}`);
  } finally {
    over = true;
  }
}
