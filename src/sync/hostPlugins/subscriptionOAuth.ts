/** Connects the user's subscription with a vendor to a machine. The vendor's page asks for it, a plugin on the machine does it. */
import { isJsonObject } from '@/utils/json';
import { refusalError } from '@/utils/rpcError';
import { pluginSubscriptionOAuthTarget } from './declared';
import type { HostPlugin } from './hostPlugin';
import { installLatestHostPluginPackage } from './installHostPlugin';
import { machineListHostPluginsWithCatalog, machineSetHostPluginEnabled } from './machinePlugins';
import { callPluginRpc } from './pluginRpc';
import { machineConnectSubscription, type SubscriptionStatus } from './subscriptionOps';

const CALLBACK_HOST = 'callback.invalid';
const CALLBACK_HOSTS: ReadonlySet<string> = new Set(['127.0.0.1', 'localhost', CALLBACK_HOST]);
const CALLBACK_PATH = '/auth/callback';

/** The user has closed the vendor's page, which needs no message. */
export class SignInCancelled extends Error {
  override message = 'Sign in cancelled';
}

type SubscriptionOAuthOptions = {
  /**
   * Shows the vendor's page, and gives the address on this device to which it leads in the end. Rejects with
   * `SignInCancelled` when the user closes it.
   */
  openPage: (authorizeUrl: string) => Promise<string>;
  /** The plugins of the machine and its catalogue, where the caller has them. */
  existingPlugins?: readonly HostPlugin[];
  /** The plugin registers with the vendor again. */
  forceNewClient?: boolean;
};

/** Rejects with the failure of the first step that fails, and also when the machine can't connect what was signed in to. */
export async function signInWithSubscriptionOAuth(
  machineId: string,
  pluginId = 'codex',
  vendor = 'codex',
  { openPage, existingPlugins, forceNewClient = false }: SubscriptionOAuthOptions,
): Promise<SubscriptionStatus> {
  await ensureSubscriptionPluginReady(machineId, pluginId, existingPlugins);
  const params = { forceNewClient };
  const started = await callPluginRpc(machineId, { pluginId, method: 'oauth.start', params });
  const authorizeUrl = authorizeUrlOf(started);
  if (!authorizeUrl) throw new Error(`Plugin ${pluginId} oauth.start did not return a valid authorizeUrl`);

  const callbackUrl = await openPage(authorizeUrl);
  await callPluginRpc(machineId, { pluginId, method: 'oauth.exchange', params: { callbackUrl } });
  const status = await machineConnectSubscription(machineId, vendor);
  if (!status.connected && status.error) throw refusalError(status.error);
  return status;
}

/** `signInWithSubscriptionOAuth` with the first plugin that offers it. Undefined when there is none. */
export async function signInWithDeclaredSubscription(
  machineId: string,
  options: Pick<SubscriptionOAuthOptions, 'openPage'>,
): Promise<SubscriptionStatus | undefined> {
  const { plugins } = await machineListHostPluginsWithCatalog(machineId, undefined, {
    refreshPackageIndexes: false,
  });
  const target = pluginSubscriptionOAuthTarget(plugins);
  if (!target) return undefined;
  const { pluginId, vendor } = target;
  return signInWithSubscriptionOAuth(machineId, pluginId, vendor, { ...options, existingPlugins: plugins });
}

/** Installs the plugin and switches it on. For an unknown plugin the call that follows reports the failure. */
export async function ensureSubscriptionPluginReady(
  machineId: string,
  pluginId: string,
  existingPlugins: readonly HostPlugin[] = [],
): Promise<void> {
  const isWanted = ({ id }: HostPlugin) => id === pluginId;
  let plugin = existingPlugins.find(isWanted);
  if (!plugin?.installed && !plugin?.package?.releases.length) {
    const { plugins } = await machineListHostPluginsWithCatalog(machineId);
    plugin = plugins.find(isWanted) ?? plugin;
  }
  if (!plugin) return;

  if (plugin.installed === false && plugin.package) {
    const { success, error } = await installLatestHostPluginPackage(machineId, plugin);
    if (!success) throw refusalError(error || `Failed to install plugin ${pluginId}`);
  }
  if (!plugin.enabled) {
    const { success, error } = await machineSetHostPluginEnabled(machineId, pluginId, true);
    if (!success) throw refusalError(error || `Failed to enable plugin ${pluginId}`);
  }
}

/** Whether a vendor's page leads back with its answer. Nothing on this device listens there, so that the page must be left. */
export function isLoopbackCallbackUrl(url: unknown): boolean {
  if (typeof url !== 'string' || !url.trim()) return false;
  try {
    const { hostname, pathname } = new URL(url.trim(), `http://${CALLBACK_HOST}`);
    return CALLBACK_HOSTS.has(hostname.toLowerCase()) && pathname === CALLBACK_PATH;
  } catch {
    return false;
  }
}

/** Only an address on the web: others could run code in the app, or open something else on the device. */
function authorizeUrlOf(started: unknown): string | undefined {
  if (!isJsonObject(started)) return undefined;
  const url = started.authorizeUrl || started.authorizationUrl;
  const address = typeof url === 'string' ? url.trim() : '';
  return /^https?:\/\//i.test(address) ? address : undefined;
}
