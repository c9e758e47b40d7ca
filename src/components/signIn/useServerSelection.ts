/**
 * The steps for choosing a server. An official region is used at once, and any other server after a check and
 * a confirmation.
 */
import { router } from 'expo-router';
import { useEffect, useRef, useState } from 'react';
import { type PresentationError, toPresentationError } from '@/auth/account/presentationError';
import {
  commitStagedClientConfig,
  configRejection,
  stageClientConfigCandidate,
} from '@/auth/account/signedClientConfig';
import { refreshServerEdition, switchOfficialRegion } from '@/auth/account/signInChoices';
import { keepPlaceAcrossServerChange } from '@/components/navigation/keptPlace';
import { privateDeployment } from '@/config/editionFeatures';
import type { OfficialRegion } from '@/config/officialClouds';
import { Modal } from '@/modal';
import { publicFetch } from '@/net/publicFetch';
import { trimTrailingSlashes, validateServerUrl } from '@/sync/server/endpointPolicy';
import { getServerUrl, setServerUrl } from '@/sync/server/serverConfig';
import {
  getOfficialCloudRegion,
  isCustomNonOfficialServer,
  type ServerRegion,
} from '@/sync/server/serverRegion';
import { t } from '@/text';

const SERVER_GREETING = 'Welcome to Pellu Server!';

export function useServerSelection() {
  const [tab, setTab] = useState(tabInUse);
  const [input, setInput] = useState(() =>
    privateDeployment() || isCustomNonOfficialServer() ? getServerUrl() : '',
  );
  const [error, setError] = useState<PresentationError | null>(null);
  const [phase, setPhase] = useState<'idle' | 'validating' | 'saving'>('idle');
  /** The running save. It is aborted if the user leaves the screen or chooses another server. */
  const saving = useRef<AbortController | null>(null);

  useEffect(() => () => saving.current?.abort(), []);

  const handleModeChange = (next: ServerRegion) => {
    setTab(next);
    setError(null);
  };

  const handleInputChange = (text: string) => {
    setInput(text);
    setError(null);
  };

  const handleApplyOfficialRegion = (region: OfficialRegion) => {
    saving.current?.abort();
    handleInputChange('');
    switchOfficialRegion(region);
    router.dismissTo('/');
  };

  const save = async (url: string, signal: AbortSignal): Promise<PresentationError | null> => {
    setPhase('validating');
    const fault = await validateServer(url, signal);
    if (signal.aborted) return null;
    if (fault) return fault;
    setPhase('saving');
    const confirmed = await Modal.confirm(t('server.changeServer'), t('server.continueWithServer'), {
      confirmText: t('common.continue'),
      destructive: true,
    });
    return confirmed ? changeServer(url) : null;
  };

  const handleSave = async () => {
    if (saving.current) return;
    if (!input.trim()) return Modal.alert(t('common.error'), t('server.enterServerUrl'));
    const url = trimTrailingSlashes(input.trim());
    const verdict = validateServerUrl(url);
    if (!verdict.valid) return setError(verdict.error);
    saving.current = new AbortController();
    setError(null);
    setError(await save(url, saving.current.signal));
    saving.current = null;
    setPhase('idle');
  };

  const handleReset = async () => {
    const confirmed = await Modal.confirm(t('server.resetToDefault'), t('server.resetServerDefault'), {
      confirmText: t('common.reset'),
      destructive: true,
    });
    if (!confirmed) return;
    saving.current?.abort();
    keepPlaceAcrossServerChange('/server');
    setServerUrl(null);
    refreshServerEdition();
    handleInputChange('');
    setTab(tabInUse());
  };

  return {
    tab,
    input,
    error,
    phase,
    handleModeChange,
    handleInputChange,
    handleApplyOfficialRegion,
    handleSave,
    handleReset,
  };
}

export type ServerSelection = ReturnType<typeof useServerSelection>;

function tabInUse(): ServerRegion {
  return privateDeployment() ? 'custom' : getOfficialCloudRegion();
}

/** Resolves with null if the server can be used. */
async function validateServer(url: string, signal: AbortSignal): Promise<PresentationError | null> {
  try {
    const fault = await checkServerGreeting(url, signal);
    if (!fault && privateDeployment()) await stageClientConfigCandidate(url, signal);
    return fault;
  } catch (failure) {
    return configRejection(failure) ?? { key: 'server.failedToConnectToServer' };
  }
}

async function checkServerGreeting(url: string, signal: AbortSignal): Promise<PresentationError | null> {
  const response = await publicFetch(url, { headers: { Accept: 'text/plain' }, signal });
  if (!response.ok) return { key: 'server.serverReturnedError' };
  return (await response.text()).includes(SERVER_GREETING) ? null : { key: 'server.notValidPelluServer' };
}

/** Resolves with null once the server has changed. */
async function changeServer(url: string): Promise<PresentationError | null> {
  // A change of server unmounts the navigator, so the navigation to the home must happen in the same task.
  const apply = () => {
    setServerUrl(url);
    refreshServerEdition();
    router.dismissTo('/');
  };
  try {
    return (await commitStagedClientConfig(url, apply)) ? null : { key: 'i18nAuth.serverExpired' };
  } catch (failure) {
    return failure instanceof Error ? toPresentationError(failure) : { key: 'i18nAuth.serverSaveFailed' };
  }
}
