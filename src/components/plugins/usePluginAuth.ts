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
import { isUnansweredChange, refusalError } from '@/utils/rpcError';

/** The sign-in runs on the computer, which doesn't report its end. */
const CHECK_AFTER_SIGN_IN_MS = 1_500;

export type PluginAuthState = 'unknown' | 'checking' | 'connected' | 'disconnected' | 'launched' | 'failed';

export type PluginAuth = {
  state: PluginAuthState;
  /** The machine's answer, once there is one. */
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
    // Wrapped in an object, because an answer that contains an error is still valid.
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
    /**
     * Has the machine start the plugin's sign-in command. Rejects with `unexplained` if the machine gives no reason for
     * a failure.
     */
    signIn: async (unexplained: Error) => {
      if (!machineId) return;
      setAttempt({ state: 'checking' });
      const { success, error } = await machineStartHostPluginAuth(machineId, id);
      if (success === true) {
        setAttempt({ state: 'launched' });
        return;
      }
      const failure = error ? refusalError(error) : unexplained;
      // After a lost answer, the sign-in may wait on the computer.
      const state = isUnansweredChange(failure) ? 'unknown' : 'failed';
      setAttempt({ state, message: failureWords(failure) });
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
