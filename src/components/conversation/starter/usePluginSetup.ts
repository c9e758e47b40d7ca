/** Takes a host plugin, step by step, to where a suggestion of it can be used. */
import { useEffect, useState } from 'react';
import { runAction, useAction } from '@/hooks/useAction';
import { useKeyedLoad } from '@/hooks/useKeyedLoad';
import { Modal } from '@/modal';
import {
  type HostPlugin,
  hostPluginAuthCommand,
  hostPluginConnectRecommendation,
} from '@/sync/hostPlugins/hostPlugin';
import { installLatestHostPluginPackage } from '@/sync/hostPlugins/installHostPlugin';
import {
  machineCheckHostPluginAuthStatus,
  machineSetHostPluginEnabled,
  machineStartHostPluginAuth,
  type PluginAuthStatus,
  resolveRecommendationPrompt,
} from '@/sync/hostPlugins/machinePlugins';
import { type TextKey, t } from '@/text';
import { PresentationFailure } from '@/text/presentationFailure';
import { failureText } from '@/utils/errorText';
import { openPromptDraft } from '../prompts/promptDraft';
import { type PluginAuthState, pluginSetupMessage, pluginSetupPrimaryAction } from './pluginSetup';

/** The sign-in runs on the computer, which does not tell when it is done. */
const CHECK_AFTER_CONNECT_MS = 1_500;

export type PluginAuth = { state: PluginAuthState; status?: PluginAuthStatus; message?: string };

export function usePluginSetup({
  machineId,
  plugin,
  message,
  onPluginReady,
  onClose,
}: {
  machineId: string;
  plugin: HostPlugin;
  /** What it needs at first. */
  message: string;
  onPluginReady: () => void;
  onClose: () => void;
}) {
  const command = hostPluginAuthCommand(plugin);
  const action = useAction();
  const wasInstalled = plugin.installed === true || !plugin.package;
  const [isInstalled, setInstalled] = useState(wasInstalled);
  const [isEnabled, setEnabled] = useState(plugin.enabled);
  const [progress, setProgress] = useState<number | null>(null);
  const [attempt, setAttempt] = useState<PluginAuth | null>(null);
  /** Shown in the dialog: an alert over it would set it back to its first step. */
  const [failure, setFailure] = useState<string>();

  const check = useKeyedLoad(command && isInstalled ? [machineId, plugin.id] : null, ([machine, id]) =>
    machineCheckHostPluginAuthStatus(machine, id),
  );
  const { reload } = check;
  const isLaunched = attempt?.state === 'launched';
  useEffect(() => {
    if (!isLaunched) return;
    const timer = setTimeout(() => void reload().then(() => setAttempt(null)), CHECK_AFTER_CONNECT_MS);
    return () => clearTimeout(timer);
  }, [isLaunched, reload]);
  const auth: PluginAuth = attempt ?? authOf(check);

  const beReady = () => {
    onClose();
    onPluginReady();
  };
  /** What has to be connected first keeps the dialog open. */
  const afterStep = () => {
    if (!command) beReady();
  };

  const onFailure = (error: unknown) => setFailure(failureText(error));
  const install = () => {
    setFailure(undefined);
    setProgress(0);
    const request = async () => {
      const answer = await installLatestHostPluginPackage(machineId, plugin, { onProgress: setProgress });
      return answer.success === true ? answer : refuse(answer.error, 'skills.pluginInstallFailedTitle');
    };
    const onDone = () => {
      setProgress(100);
      setInstalled(true);
      setEnabled(true);
      afterStep();
    };
    void action.run(request, { onDone, onFailure }).then(() => setProgress(null));
  };
  const enable = () => {
    setFailure(undefined);
    const request = async () => {
      const answer = await machineSetHostPluginEnabled(machineId, plugin.id, true);
      return answer.success === true ? answer : refuse(answer.error, 'plugins.enableFailed');
    };
    const onDone = () => {
      setEnabled(true);
      afterStep();
    };
    void action.run(request, { onDone, onFailure });
  };
  const connect = () => {
    const request = async () => {
      setAttempt({ state: 'checking' });
      const answer = await machineStartHostPluginAuth(machineId, plugin.id);
      return answer.success === true ? answer : refuse(answer.error || command, 'skills.pluginAuthFailed');
    };
    void action.run(request, {
      onDone: () => setAttempt({ state: 'launched' }),
      onFailure: (error) => setAttempt({ state: 'failed', message: failureText(error) }),
    });
  };

  const step = pluginSetupPrimaryAction(plugin, { isInstalled, isEnabled, auth: auth.state });
  const steps = {
    install,
    enable,
    connect,
    'connect-guided': () => connectInConversation(machineId, plugin, onClose),
    continue: beReady,
    unavailable: undefined,
  };
  return {
    step,
    takeStep: steps[step],
    isBusy: action.busy,
    progress,
    failure,
    /** What is missing now, or nothing. */
    message:
      isInstalled === wasInstalled && isEnabled === plugin.enabled && auth.state !== 'connected'
        ? message
        : pluginSetupMessage({
            ...plugin,
            installed: isInstalled,
            enabled: isEnabled,
            status: command && auth.state !== 'connected' ? 'needs_config' : 'enabled',
          }),
    /** Missing for a plugin that needs no connection, or has none yet. */
    auth: command && isInstalled ? auth : undefined,
    isInstalled,
    isEnabled,
  };
}

function authOf({
  loading,
  data,
  error,
}: {
  loading: boolean;
  data?: PluginAuthStatus;
  error: unknown;
}): PluginAuth {
  if (loading) return { state: 'checking' };
  if (error) return { state: 'unknown', message: failureText(error) };
  return { state: data?.status ?? 'unknown', status: data, message: data?.error };
}

/** The agent walks the user through it. The dialog makes room for the conversation. */
function connectInConversation(machineId: string, plugin: HostPlugin, onClose: () => void): void {
  const recommendation = hostPluginConnectRecommendation(plugin);
  if (!recommendation) {
    Modal.alert(t('common.error'), t('skills.pluginConnectPromptMissing'));
    return;
  }
  onClose();
  void runAction(async () => {
    const prompt = await resolveRecommendationPrompt(machineId, plugin.id, recommendation);
    const { kind } = await openPromptDraft({ machineId, prompt });
    if (kind === 'failed') throw new PresentationFailure('thread.noMachine');
  });
}

function refuse(reason: string | undefined, otherwise: TextKey): never {
  throw reason ? new Error(reason) : new PresentationFailure(otherwise);
}
