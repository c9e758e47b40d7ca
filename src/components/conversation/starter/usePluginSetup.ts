/** Sets up a host plugin step by step, until its suggestion can be used. */
import { useState } from 'react';
import { openPromptDraft } from '@/components/drafts/promptDraft';
import { notePlace } from '@/components/navigation/notePlace';
import { usePluginAuth } from '@/components/plugins/usePluginAuth';
import { runAction, useAction } from '@/hooks/useAction';
import { Modal } from '@/modal';
import {
  type HostPlugin,
  hostPluginAuthCommand,
  hostPluginConnectRecommendation,
} from '@/sync/hostPlugins/hostPlugin';
import { installLatestHostPluginPackage } from '@/sync/hostPlugins/installHostPlugin';
import { machineSetHostPluginEnabled, resolveRecommendationPrompt } from '@/sync/hostPlugins/machinePlugins';
import { unwrapOrThrow } from '@/sync/ops/envelope';
import { t } from '@/text';
import { PresentationFailure } from '@/text/presentationFailure';
import { pluginSetupMessage, pluginSetupPrimaryAction } from './pluginSetup';

export function usePluginSetup({
  machineId,
  plugin,
  message,
  onPluginReady,
  onClose,
}: {
  machineId: string;
  plugin: HostPlugin;
  /** Explains what the plugin needs at the start. */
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

  const { auth, signIn } = usePluginAuth(machineId, plugin, isInstalled);

  const beReady = () => {
    onClose();
    onPluginReady();
  };
  /** The dialog stays open if the plugin's account still has to be connected. */
  const afterStep = () => {
    if (!command) beReady();
  };

  const install = () => {
    setProgress(0);
    const request = async () => {
      const answer = await installLatestHostPluginPackage(machineId, plugin, { onProgress: setProgress });
      return unwrapOrThrow(answer, new PresentationFailure('skills.pluginInstallFailedTitle'));
    };
    const onDone = () => {
      setProgress(100);
      setInstalled(true);
      setEnabled(true);
      afterStep();
    };
    void action.run(request, { onDone }).then(() => setProgress(null));
  };
  const enable = () => {
    const request = async () => {
      const answer = await machineSetHostPluginEnabled(machineId, plugin.id, true);
      return unwrapOrThrow(answer, new PresentationFailure('plugins.enableFailed'));
    };
    const onDone = () => {
      setEnabled(true);
      afterStep();
    };
    void action.run(request, { onDone });
  };
  const connect = () => {
    const unexplained = command ? new Error(command) : new PresentationFailure('skills.pluginAuthFailed');
    void action.run(() => signIn(unexplained));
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
    /** Explains what is still missing, or null if the plugin is ready. */
    message:
      isInstalled === wasInstalled && isEnabled === plugin.enabled && auth.state !== 'connected'
        ? message
        : pluginSetupMessage({
            ...plugin,
            installed: isInstalled,
            enabled: isEnabled,
            status: command && auth.state !== 'connected' ? 'needs_config' : 'enabled',
          }),
    /** Undefined if the plugin has no account to connect, or isn't installed yet. */
    auth: command && isInstalled ? auth : undefined,
    isInstalled,
    isEnabled,
  };
}

/** Lets the agent guide the user. The dialog closes to show the conversation. */
function connectInConversation(machineId: string, plugin: HostPlugin, onClose: () => void): void {
  const recommendation = hostPluginConnectRecommendation(plugin);
  if (!recommendation) {
    Modal.alert(t('common.error'), t('skills.pluginConnectPromptMissing'));
    return;
  }
  onClose();
  const isHere = notePlace();
  void runAction(async () => {
    const prompt = await resolveRecommendationPrompt(machineId, plugin.id, recommendation);
    const { kind } = await openPromptDraft({ machineId, prompt, isHere });
    if (kind === 'failed') throw new PresentationFailure('thread.noMachine');
  });
}
