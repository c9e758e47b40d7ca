/** Finds out what a host plugin still needs before its suggestion can be used, and the next step of the setup. */
import type { PluginAuthState } from '@/components/plugins/usePluginAuth';
import { BUILTIN_HOST_PLUGINS } from '@/sync/hostPlugins/builtinHostPlugins';
import { type HostPlugin, hostPluginAuthCommand, hostPluginAuthMode } from '@/sync/hostPlugins/hostPlugin';
import { t } from '@/text';

export type PluginSetupIssue = { plugin: HostPlugin; message: string };

export function getStarterSuggestionPluginSetupIssue(
  { pluginId }: { pluginId?: string },
  plugins: readonly HostPlugin[],
): PluginSetupIssue | null {
  if (!pluginId) return null;
  const plugin = plugins.find(({ id }) => id === pluginId);
  if (!plugin) {
    const builtin = BUILTIN_HOST_PLUGINS.find(({ id }) => id === pluginId);
    return builtin
      ? { plugin: builtin, message: t('i18nWobba.pluginNotInstalled', { name: builtin.name }) }
      : null;
  }
  const message = pluginSetupMessage(plugin);
  return message ? { plugin, message } : null;
}

/** Returns null if the plugin is ready. */
export function pluginSetupMessage(plugin: HostPlugin): string | null {
  const { name } = plugin;
  if (plugin.package && !plugin.installed) return t('i18nWobba.pluginInstallConnect', { name });
  if (!plugin.enabled) return t('i18nWobba.pluginDisabled', { name });
  if (plugin.status !== 'needs_config') return null;
  const command = hostPluginAuthCommand(plugin);
  return command
    ? t('i18nWobba.pluginConnectCommand', { name, command })
    : t('i18nWobba.pluginConfigure', { name });
}

export type PluginSetupStep =
  'install' | 'unavailable' | 'enable' | 'connect-guided' | 'connect' | 'continue';

/** The next action of the main button in the setup. */
export function pluginSetupPrimaryAction(
  plugin: HostPlugin,
  state: { isInstalled: boolean; isEnabled: boolean; auth: PluginAuthState },
): PluginSetupStep {
  if (!state.isInstalled) return plugin.package ? 'install' : 'unavailable';
  if (!state.isEnabled) return 'enable';
  if (!hostPluginAuthCommand(plugin) || state.auth === 'connected') return 'continue';
  return hostPluginAuthMode(plugin) === 'agent' ? 'connect-guided' : 'connect';
}
