/** Whether a plugin's account is connected, and the sign-in that runs on the plugin's machine. */
import { useEffect, useState } from 'react';
import { useKeyedLoad } from '@/loading/useKeyedLoad';
import { type HostPlugin, hostPluginAuthCommand } from '@/sync/hostPlugins/hostPlugin';
import {
  machineCheckHostPluginAuthStatus,
  machineStartHostPluginAuth,
  type PluginAuthStatus,
} from '@/sync/hostPlugins/machinePlugins';
import { failureWords } from '@/text/failureWords';

/** The sign-in runs on the computer, which does not tell when it is done. */
const CHECK_AFTER_SIGN_IN_MS = 1_500;

export type PluginAuthState = 'unknown' | 'checking' | 'connected' | 'disconnected' | 'launched' | 'failed';

export type PluginAuth = {
  state: PluginAuthState;
  /** What the machine found out, once it has answered. */
  status?: PluginAuthStatus;
  message?: string;
};

export function usePluginAuth(machineId: string | undefined, plugin: HostPlugin, isInstalled: boolean) {
  const { id, enabled, installedVersion, status } = plugin;
  const command = hostPluginAuthCommand(plugin);
  const [attempt, setAttempt] = useState<PluginAuth | null>(null);
  const check = useKeyedLoad(
    machineId && command && isInstalled
      ? ([machineId, id, command, enabled, installedVersion, status] as const)
      : null,
    // Within a record of its own, for an answer that tells of a failure has a status too.
    async ([machine, pluginId]) => ({ answer: await machineCheckHostPluginAuthStatus(machine, pluginId) }),
  );
  const { reload } = check;

  const isLaunched = attempt?.state === 'launched';
  useEffect(() => {
    if (!isLaunched) return;
    const timer = setTimeout(() => void reload().then(() => setAttempt(null)), CHECK_AFTER_SIGN_IN_MS);
    return () => clearTimeout(timer);
  }, [isLaunched, reload]);

  return {
    auth: attempt ?? authOf(check),
    checkAgain: () => {
      setAttempt(null);
      void reload();
    },
    /** Has the machine start the plugin's command. Fails with `unexplained` when it doesn't say why it could not. */
    signIn: async (unexplained: Error) => {
      if (!machineId) return;
      setAttempt({ state: 'checking' });
      const { success, error } = await machineStartHostPluginAuth(machineId, id);
      if (success === true) {
        setAttempt({ state: 'launched' });
        return;
      }
      const failure = error ? new Error(error) : unexplained;
      setAttempt({ state: 'failed', message: failureWords(failure) });
      throw failure;
    },
  };
}

function authOf({
  loading,
  data,
  error,
}: {
  loading: boolean;
  data?: { answer: PluginAuthStatus };
  error: unknown;
}): PluginAuth {
  if (loading) return { state: 'checking' };
  if (error) return { state: 'unknown', message: failureWords(error) };
  if (!data) return { state: 'unknown' };
  const { answer } = data;
  return { state: answer.status, status: answer, message: answer.error && failureWords(answer.error) };
}
