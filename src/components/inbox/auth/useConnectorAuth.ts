/**
 * Follows the authorization of one connector. Nothing reports its end, so the machine is asked each time the user
 * returns.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { Linking } from 'react-native';
import { useKeyedLoad } from '@/loading/useKeyedLoad';
import { watchAppState } from '@/platform/appState';
import { openWithOs } from '@/platform/openWithOs';
import {
  machineCheckHostPluginAuthStatus,
  machineStartHostPluginAuth,
} from '@/sync/hostPlugins/machinePlugins';
import { authNavigation, refusalInCallback, resolveCompanionAppUrl } from '@/sync/inbox/connectorAuthRules';
import type { ConnectorAuthTarget } from '@/sync/inbox/connectorAuthTarget';
import { failureWords } from '@/text/failureWords';

export type ConnectorAuthProps = {
  machineId: string | undefined;
  target: ConnectorAuthTarget;
  onClose: () => void;
  /** Reloads what depends on the authorization. */
  onAuthChanged?: () => Promise<unknown>;
  /** Hands the task to an agent, and reports its own failures. */
  onContinueWithAgent?: () => unknown;
  /** Gets the URL with the vendor's answer, for the caller who started the authorization and can verify it. */
  onInterceptOAuthCallback?: (url: string) => void;
};

export function useConnectorAuth({
  machineId,
  target,
  onClose,
  onAuthChanged,
  onContinueWithAgent,
  onInterceptOAuthCallback,
}: ConnectorAuthProps) {
  const { pluginId, supportsAuthProbe, connected = false } = target;
  const [authorized, setAuthorized] = useState({ given: connected, is: connected });
  if (authorized.given !== connected) setAuthorized({ given: connected, is: connected });
  const beAuthorized = () => setAuthorized({ given: connected, is: true });

  const [error, setError] = useState('');
  const [running, setRunning] = useState(0);
  const [pageKey, setPageKey] = useState(0);
  /** A ref, because the same URL is reported twice before the next render. */
  const answer = useRef<{ url: string; isRefused: boolean } | null>(null);

  /** The link with which the vendor's page has opened its app. The app is therefore on this device. */
  const [handedOver, setHandedOver] = useState<string | null>(null);
  const companion = resolveCompanionAppUrl(target);
  const canOpen = useKeyedLoad(companion, (url) => Linking.canOpenURL(url).catch(() => true));
  const appUrl = handedOver ?? (canOpen.data ? companion : null);

  const busyWhile = async (step: () => Promise<unknown>) => {
    setRunning((count) => count + 1);
    try {
      await step();
    } catch (failure) {
      setError(failureWords(failure));
    }
    setRunning((count) => count - 1);
  };

  const probe = async () => {
    if (!machineId || !pluginId || !supportsAuthProbe) return;
    await busyWhile(async () => {
      const status = await machineCheckHostPluginAuthStatus(machineId, pluginId);
      if (status.status === 'connected' || status.connected || status.authenticated) {
        beAuthorized();
        setError('');
        await onAuthChanged?.();
      } else if (status.error) setError(failureWords(status.error));
    });
  };

  const probeFirst = useEffectEvent(probe);
  const onReturn = useEffectEvent(() => {
    void probe();
    void onAuthChanged?.();
  });
  useEffect(() => {
    void probeFirst();
    return watchAppState((active) => {
      if (active) onReturn();
    });
  }, []);

  const openApp = async (url: string) => {
    setError('');
    try {
      await openWithOs(url);
    } catch (failure) {
      setError(failureWords(failure));
    }
  };

  const continueWithAgent =
    onContinueWithAgent &&
    (() => {
      onClose();
      onContinueWithAgent();
    });

  const launchOnHost = async () => {
    if (!machineId || !pluginId) return;
    await busyWhile(async () => {
      setError('');
      const { success, mode, error: reason } = await machineStartHostPluginAuth(machineId, pluginId);
      if (success) await probe();
      else if (mode === 'agent' && continueWithAgent) continueWithAgent();
      else setError(failureWords(reason, 'Authorization launch failed'));
    });
  };

  /** Returns whether the page may open the URL. It is called before a navigation, and again afterwards. */
  const follow = (url: string): boolean => {
    switch (authNavigation(url)) {
      case 'page':
        return true;
      case 'callback': {
        // The user may try again after they declined.
        if (answer.current && (!answer.current.isRefused || answer.current.url === url)) return false;
        const refusal = refusalInCallback(url);
        answer.current = { url, isRefused: refusal !== null };
        onInterceptOAuthCallback?.(url);
        if (refusal === null) beAuthorized();
        setError(refusal ?? '');
        return false;
      }
      case 'app':
        setHandedOver(url);
        void openApp(url);
        return false;
      case 'blocked':
        return false;
    }
  };

  return {
    isAuthorized: authorized.is,
    isBusy: running > 0,
    error,
    /** The React key of the vendor's page: a new value reloads it. */
    pageKey,
    follow,
    /** Undefined if the vendor has no app on this device. */
    openApp: appUrl === null ? undefined : () => openApp(appUrl),
    launchOnHost,
    continueWithAgent,
    refresh: () => {
      setPageKey((key) => key + 1);
      void probe();
      void onAuthChanged?.();
    },
  };
}
