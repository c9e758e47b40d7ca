/** What can be authorized of a connector, and by which ways its plugin allows. */
import { type HostPlugin, hostPluginAuthCommand, hostPluginAuthMode } from '../hostPlugins/hostPlugin';
import type { ConnectorIconLook } from './connectorEntries';

export type ConnectorAuthTarget = {
  /** The host plugin that signs in. */
  pluginId?: string;
  name: string;
  description?: string;
  icon: ConnectorIconLook;
  connected?: boolean;
  /** The vendor's page, which the sheet then shows. */
  authorizeUrl?: string;
  /** For the user to enter on the vendor's page. */
  userCode?: string;
  /** Opens the vendor's app on this device. */
  appLaunchUrl?: string;
  appSchemes?: readonly string[];
  /** The machine can check whether the plugin is signed in. */
  supportsAuthProbe?: boolean;
  /** The machine can start the sign-in by itself. */
  supportsHostAuthLaunch?: boolean;
};

/** The part of a target that its plugin decides. */
export function authTargetOf(
  plugin: HostPlugin | undefined,
): Pick<ConnectorAuthTarget, 'pluginId' | 'appSchemes' | 'supportsAuthProbe' | 'supportsHostAuthLaunch'> {
  if (!plugin) return {};
  const command = hostPluginAuthCommand(plugin);
  return {
    pluginId: plugin.id,
    appSchemes: plugin.externalLinks?.schemes,
    supportsAuthProbe: !!(command || plugin.probe),
    supportsHostAuthLaunch: !!command && hostPluginAuthMode(plugin) === 'terminal',
  };
}

/** Whether the app itself can have the user sign in. Where it can't, an agent connects what belongs to the plugin. */
export function pluginCanAuthorize(plugin: HostPlugin): boolean {
  return (
    !!plugin.externalLinks?.schemes.length ||
    !!hostPluginAuthCommand(plugin) ||
    plugin.pages.some(({ slot }) => slot === 'connector-auth')
  );
}
