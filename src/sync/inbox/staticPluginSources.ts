/** Message sources that host plugins declare by themselves. There is one of each, connected with its plugin. */
import type { HostPlugin } from '../hostPlugins/hostPlugin';

export type StaticPluginSource = {
  plugin: HostPlugin;
  sourceId: string;
  displayName: string;
  /** The agent's skill that connects it. */
  connectSkill: string;
  category?: string;
};

export type StaticSourceRuntimeState =
  'not-installed' | 'not-enabled' | 'not-connected' | 'stopped' | 'listening' | 'reconnecting';

const collator = new Intl.Collator();

export function staticPluginSources(plugins: readonly HostPlugin[]): StaticPluginSource[] {
  return plugins
    .flatMap(expandStaticPluginSources)
    .sort((a, b) => collator.compare(a.displayName, b.displayName));
}

/** Empty for a plugin that declares no such source. */
export function expandStaticPluginSources(plugin: HostPlugin): StaticPluginSource[] {
  const { id, name, category, externalCli, messageSources = [] } = plugin;
  const connectSkill = externalCli?.connectSkill || id;
  const declared = messageSources.filter(({ instantiation }) => instantiation !== 'account');
  if (declared.length > 0) {
    return declared.map((source) => ({
      plugin,
      sourceId: source.id,
      displayName: source.displayName || source.name || source.id,
      connectSkill: source.connectSkill || connectSkill,
      category: source.category,
    }));
  }
  const deliversMessages = externalCli?.streamCommand || externalCli?.unreadCommand;
  return deliversMessages ? [{ plugin, sourceId: id, displayName: name, connectSkill, category }] : [];
}

export function isPluginInstalled({
  installed,
  installedVersion,
  origin,
  package: pack,
}: HostPlugin): boolean {
  if (installed === false) return false;
  return installed === true || origin === 'builtin' || !!installedVersion || !pack;
}

/** @param state what the machine says of the source */
export function staticSourceRuntimeState(
  plugin: HostPlugin,
  state: string | undefined,
): StaticSourceRuntimeState {
  if (!isPluginInstalled(plugin)) return 'not-installed';
  if (!plugin.enabled) return 'not-enabled';
  switch (state) {
    case 'unavailable':
      return 'not-enabled';
    case 'paused':
      return 'stopped';
    case 'receiving':
      return 'listening';
    case 'reconnecting':
      return 'reconnecting';
    default:
      return 'not-connected';
  }
}
