/** The server address in a private deployment. It is used once the server has been checked. */
import { useRef, useState } from 'react';
import type { PresentationError } from '@/auth/account/presentationError';
import { noteServer } from '@/auth/account/serverBoundSignIn';
import {
  commitStagedClientConfig,
  configRejection,
  stageClientConfigCandidate,
} from '@/auth/account/signedClientConfig';
import { privateDeployment } from '@/config/editionFeatures';
import { trimTrailingSlashes, validateServerUrl } from '@/sync/server/endpointPolicy';
import { getServerUrl, isWebDeployment, setServerUrl } from '@/sync/server/serverConfig';

/** @param untilTyped resolves once the user types in no other field: a letter typed while the app is mounted anew is lost. */
export function useServerAddressField(untilTyped: () => Promise<void>) {
  const [draft, setDraft] = useState(getServerUrl);
  const [error, setError] = useState<PresentationError | null>(null);
  const [applying, setApplying] = useState(false);
  // A ref, because the blur and the press that caused it both happen before the next render.
  const running = useRef(false);

  const shown = privateDeployment() && !isWebDeployment();
  const origin = trimTrailingSlashes(draft.trim());
  /** Whether the field contains another server than the one that requests are sent to. */
  const isPending = () => shown && origin !== '' && origin !== getServerUrl();

  const apply = async () => {
    if (running.current) return;
    if (!isPending()) return setError(null);
    const verdict = validateServerUrl(origin);
    if (!verdict.valid) return setError(verdict.error || { key: 'i18nAuth.serverInvalid' });

    running.current = true;
    setApplying(true);
    setError(null);
    const refusal = await switchTo(origin, untilTyped);
    running.current = false;
    setApplying(false);
    setError(refusal);
    if (refusal === null) setDraft(getServerUrl());
  };

  return { shown, draft, setDraft, error, applying, isPending, apply };
}

/** Resolves with the reason if the server was refused. */
async function switchTo(origin: string, untilTyped: () => Promise<void>): Promise<PresentationError | null> {
  const serverChanged = noteServer();
  try {
    await stageClientConfigCandidate(origin);
    await untilTyped();
    // The user has chosen another server elsewhere meanwhile, and that choice stays.
    if (serverChanged()) return null;
    const committed = await commitStagedClientConfig(origin, () => setServerUrl(origin));
    return committed ? null : { key: 'i18nAuth.serverExpired' };
  } catch (failure) {
    return configRejection(failure) ?? { key: 'i18nAuth.serverConnectError' };
  }
}
