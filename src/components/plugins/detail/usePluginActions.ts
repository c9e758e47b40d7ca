/** The actions of a plugin's details: installing, enabling and removing it, and starting a conversation with it. */
import { useState } from 'react';
import { openPromptDraft } from '@/components/drafts/promptDraft';
import { notePlace } from '@/components/navigation/notePlace';
import { useAction } from '@/hooks/useAction';
import { useIsMounted } from '@/hooks/useIsMounted';
import { Modal } from '@/modal/modalManager';
import type { HostPlugin, PluginRecommendation } from '@/sync/hostPlugins/hostPlugin';
import {
  installLatestHostPluginPackage,
  machineUninstallHostPluginPackage,
} from '@/sync/hostPlugins/installHostPlugin';
import { machineSetHostPluginEnabled, resolveRecommendationPrompt } from '@/sync/hostPlugins/machinePlugins';
import { needsInstallation, pluginDetailModel } from '@/sync/hostPlugins/pluginDetailModel';
import { askAbout } from '@/sync/machines/machineInWords';
import { unwrapOrThrow } from '@/sync/ops/envelope';
import { t } from '@/text';
import { PresentationFailure } from '@/text/presentationFailure';
import { usePluginWork } from '../pluginWork';
import type { PluginDetailViewProps } from './PluginDetailView';

const INSTALL_FAILED = 'Unknown install error';

export type PluginActions = ReturnType<typeof usePluginActions>;

export function usePluginActions({
  plugin,
  machineId,
  targetPlatform,
  allPlugins,
  onInstalled,
  onBack,
}: Omit<PluginDetailViewProps, 'onToggle'>) {
  const work = usePluginWork(machineId);
  const uninstalling = useAction();
  const starting = useAction();
  const progress = work.percentOf(plugin.id, 'install');

  // A version that was just installed or removed counts until the list reports it.
  const recordedVersion = plugin.installed ? plugin.installedVersion : undefined;
  const [changed, setChanged] = useState<{ before?: string; now?: string } | null>(null);
  const isNewer = changed !== null && changed.before === recordedVersion;
  const installedVersion = isNewer ? changed.now : recordedVersion;
  const model = pluginDetailModel(plugin, installedVersion, { allPlugins, targetPlatform });

  const isOpen = useIsMounted();

  const install = async () => {
    if (!machineId || !plugin.package) return;
    const request = (onProgress: (percent: number) => void) =>
      installPlugin(machineId, plugin, new Error(INSTALL_FAILED), onProgress);
    await work.run(plugin.id, 'install', request, {
      failureTitle: t('skills.pluginInstallFailedTitle'),
      onDone: ({ version }) => {
        const now = typeof version === 'string' && version ? version : plugin.package?.latestVersion;
        setChanged({ before: recordedVersion, now });
        return onInstalled();
      },
    });
  };

  /** Enables the plugin and everything that it depends on. */
  const setUp = async () => {
    if (!machineId) return;
    const request = () => setUpPlugin(machineId, plugin, allPlugins);
    await work.run(plugin.id, 'set-up', request, { onDone: onInstalled });
  };

  const uninstall = async () => {
    if (!machineId) return;
    const isSure = await Modal.confirm(
      t('skills.pluginUninstallConfirmTitle'),
      askAbout(machineId, t('skills.pluginUninstallConfirmMessage', { name: plugin.name })),
      { confirmText: t('skills.pluginUninstall'), destructive: true },
    );
    if (!isSure) return;
    await uninstalling.run(() => uninstallPlugin(machineId, plugin.id), {
      onDone: () => {
        setChanged({ before: recordedVersion });
        void onInstalled();
        // If the user has left the page already, this would go back another step.
        if (isOpen.current) onBack();
      },
    });
  };

  /**
   * Installs and enables the plugin first. A step that fails has shown its error, and the conversation opens all the
   * same.
   */
  const start = (recommendation: Pick<PluginRecommendation, 'id' | 'prompt'>) => {
    const isSamePlace = notePlace();
    const request = async () => {
      if (!machineId) throw new PresentationFailure('thread.noMachine');
      const prompt = await resolveRecommendationPrompt(machineId, plugin.id, recommendation);
      if (model.needsInstall) await install();
      if (model.needsSetup) await setUp();
      if (!isOpen.current) return;
      const isHere = () => isOpen.current && isSamePlace();
      const { kind } = await openPromptDraft({ machineId, prompt, isHere });
      if (kind === 'failed') throw new PresentationFailure('skills.pluginRecCreateFailed');
    };
    void starting.run(request, { row: recommendation.id });
  };

  return {
    model,
    /** Nothing can be done without a machine. */
    canAct: !!machineId,
    install: () => void install(),
    isInstalling: progress !== null,
    progress,
    setUp: () => void setUp(),
    isSettingUp: work.percentOf(plugin.id, 'set-up') !== null,
    canUninstall: (!!plugin.installed || !!installedVersion) && plugin.origin !== 'builtin',
    uninstall: () => void uninstall(),
    isUninstalling: uninstalling.busy,
    start,
    isStarting: starting.busy,
    isStartingThis: (id: string) => starting.isBusy(id),
  };
}

async function installPlugin(
  machineId: string,
  plugin: HostPlugin,
  unexplained: Error,
  onProgress?: (percent: number) => void,
) {
  const answer = await installLatestHostPluginPackage(machineId, plugin, { onProgress });
  return unwrapOrThrow(answer, unexplained);
}

async function setUpPlugin(
  machineId: string,
  { id: pluginId, dependencies = [] }: HostPlugin,
  allPlugins: readonly HostPlugin[],
): Promise<void> {
  const refusals: unknown[] = [];
  for (const id of dependencies) {
    const dependency = allPlugins.find((other) => other.id === id);
    if (needsInstallation(dependency)) {
      await installPlugin(machineId, dependency, new PresentationFailure('skills.pluginDepInstallFailed'));
    }
    // The machine may not know it. That is shown, but doesn't keep the plugin itself off.
    await turnOn(machineId, id).catch((error: unknown) => refusals.push(error));
  }
  await turnOn(machineId, pluginId);
  if (refusals.length > 0) throw refusals[0];
}

async function turnOn(machineId: string, pluginId: string) {
  const answer = await machineSetHostPluginEnabled(machineId, pluginId, true);
  return unwrapOrThrow(answer, new PresentationFailure('plugins.enableFailed'));
}

async function uninstallPlugin(machineId: string, pluginId: string) {
  const answer = await machineUninstallHostPluginPackage(machineId, pluginId);
  return unwrapOrThrow(answer, new PresentationFailure('skills.pluginUninstallFailed'));
}
