import { t } from '@/text';
import { hostPluginConnectRecommendation } from '../hostPlugins/hostPlugin';
import { resolveRecommendationPrompt } from '../hostPlugins/machinePlugins';
import type { StaticPluginSource } from './staticPluginSources';

/** A plugin often knows best how it is connected. */
const CONNECTED_BY_PLUGIN: ReadonlySet<string> = new Set(['not-connected', 'not-enabled', 'not-installed']);

/** Asks the agent to connect a source that a plugin declares, or to find out what is wrong with a connected one. */
export async function staticConnectPrompt(
  machineId: string,
  { plugin, sourceId, displayName, connectSkill }: StaticPluginSource,
  state: string,
): Promise<string> {
  const recommendation = CONNECTED_BY_PLUGIN.has(state) ? hostPluginConnectRecommendation(plugin) : null;
  const own = recommendation && (await resolveRecommendationPrompt(machineId, plugin.id, recommendation));
  return (
    own ||
    t('inbox.connectAgentPrompt', {
      name: displayName,
      id: plugin.id,
      sourceId,
      skill: connectSkill,
    })
  );
}
