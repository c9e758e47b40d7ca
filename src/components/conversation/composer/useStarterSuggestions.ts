import { pendingPermissionId } from '@/components/decisions/answeringView';
import { focusComposer } from '@/components/decisions/inlineChoiceComposerStore';
import { composerOf } from '@/components/drafts/composerStore';
import { useKeyedLoad } from '@/loading/useKeyedLoad';
import { useReaderChanges } from '@/loading/useMachineReader';
import { Modal } from '@/modal';
import { hapticsLight } from '@/platform/haptics';
import type { HostPlugin } from '@/sync/hostPlugins/hostPlugin';
import { hostPluginLists } from '@/sync/hostPlugins/hostPluginLists';
import {
  machineListHostPluginRecommendations,
  resolveRecommendationPrompt,
} from '@/sync/hostPlugins/machinePlugins';
import type { Session } from '@/sync/store/types';
import { sync } from '@/sync/sync';
import { t } from '@/text';
import {
  CORE_NEW_SESSION_SUGGESTIONS,
  DEFAULT_NEW_SESSION_SUGGESTIONS,
  type NewSessionSuggestion,
} from '../newSessionSuggestions';
import { showStarterSuggestionPluginSetup } from '../starter/showPluginSetup';
import { mergeStarterSuggestions } from '../starter/starterSuggestions';
import { withChosenPrompt } from '../withChosenPrompt';

const NO_PLUGINS: readonly HostPlugin[] = [];

/**
 * The suggested tasks of an empty conversation, many of them from its machine's plugins, and the function that chooses
 * one.
 */
export function useStarterSuggestions({ id: sessionId, metadata }: Pick<Session, 'id' | 'metadata'>): {
  suggestions: readonly NewSessionSuggestion[];
  choose: (suggestion: NewSessionSuggestion) => void;
} {
  const machineId = metadata?.machineId;
  const { data, error, reload } = useKeyedLoad(machineId ? [machineId, metadata?.path] : null, (place) =>
    loadOffers(...place),
  );
  useReaderChanges(hostPluginLists, machineId, reload);
  const suggestions =
    data?.suggestions ?? (error ? CORE_NEW_SESSION_SUGGESTIONS : DEFAULT_NEW_SESSION_SUGGESTIONS);
  const plugins = data?.plugins ?? NO_PLUGINS;

  const choose = async (chosen: NewSessionSuggestion) => {
    hapticsLight();
    const prompt = await promptOf(chosen, machineId);
    if (!prompt) return Modal.alert(t('common.error'), t('loadError.actionHint'));
    const use = () => {
      if (chosen.autoSubmit && !pendingPermissionId(sessionId))
        void sync.sendMessage(sessionId, prompt).catch(() => {});
      else fillComposer(sessionId, prompt, suggestions);
    };
    const useWhenReady = () => {
      use();
      // After this, the next choice must not start the setup again.
      void reload();
    };
    if (!machineId || !showStarterSuggestionPluginSetup(chosen, plugins, machineId, useWhenReady)) use();
  };
  return { suggestions, choose: (chosen) => void choose(chosen) };
}

async function loadOffers(machineId: string, workdir: string | undefined) {
  const [plugins, { recommendations }] = await Promise.all([
    hostPluginLists.read(machineId, { part: workdir }),
    machineListHostPluginRecommendations(machineId),
  ]);
  return { plugins, suggestions: mergeStarterSuggestions(plugins, recommendations) };
}

/** The suggestions may have been listed without their prompts. */
function promptOf({ id, pluginId, prompt }: NewSessionSuggestion, machineId = ''): Promise<string> | string {
  if (prompt || !pluginId) return prompt;
  return resolveRecommendationPrompt(machineId, pluginId, { id: id.slice(id.lastIndexOf(':') + 1), prompt });
}

function fillComposer(sessionId: string, prompt: string, offered: readonly NewSessionSuggestion[]): void {
  const composer = composerOf(sessionId);
  const prompts = offered.map((other) => other.prompt);
  composer.write(withChosenPrompt(prompt, composer.content().text, prompts));
  focusComposer(sessionId);
}
