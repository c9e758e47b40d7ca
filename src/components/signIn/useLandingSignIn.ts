import { useEffect, useEffectEvent, useState } from 'react';
import { type AuthContextValue, useAuth } from '@/auth/AuthContext';
import { normalizeOAuthResponse } from '@/auth/account/authBrowser';
import { adoptConsoleSession, readLandingSession } from '@/auth/account/consoleSession';
import { authTrace } from '@/auth/authLog';
import { hasSignedOut } from '@/auth/signOutMark';
import { getServerUrl, isWebDeployment } from '@/sync/server/serverConfig';
import { errorText } from '@/utils/errorText';

/** One try for each load of the page, however many screens ask. */
let adoption: Promise<void> | undefined;
let over = false;

/** Signs in with the session of the site's landing pages, where there is one. True while that is under way. */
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

/** Only in a web deployment is the app's server the site that the landing tokens belong to. */
function mayAdopt(): boolean {
  if (over || !isWebDeployment() || hasSignedOut()) return false;
  const { accessToken, refreshToken } = readLandingSession();
  return Boolean(accessToken || refreshToken);
}

function adoptOnce(login: AuthContextValue['login']): Promise<void> {
  adoption ??= adopt(login);
  return adoption;
}

/** Nobody asked for it, so nobody is told of a failure: the form shows instead. */
async function adopt(login: AuthContextValue['login']): Promise<void> {
  try {
    const result = await adoptConsoleSession(getServerUrl());
    if (result.kind === 'failed') throw new Error(result.reason);
    if (result.kind === 'none') return;
    const tokens = normalizeOAuthResponse(result.payload);
    if (tokens) await login(tokens, { machineId: result.machineId });
  } catch (failure) {
    authTrace(`[auth] landing session not adopted: ${errorText(failure)}`);
  } finally {
    over = true;
  }
}
