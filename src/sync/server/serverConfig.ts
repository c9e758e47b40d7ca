/** The server that the app talks to: a custom one that the user chose, else the build's. */
import { config } from '@/config/appConfig';
import { buildSetting } from '@/config/buildSettings';
import { invokeDesktopHost } from '@/platform/desktopHost';
import { onChangeElsewhere, openKeyValueStore } from '@/platform/keyValueStore';
import { pageOrigin } from '@/platform/runningApp';
import { createListeners } from '@/utils/listeners';
import { isTauri } from '@/utils/tauri';
import { normalizeServerEndpoint, parseUrl, trimTrailingSlashes, validateServerUrl } from './endpointPolicy';

export type ServerInfo = { hostname: string; port?: number; isCustom: boolean };

type ServerConfigListener = (generation: number) => void;

const STORE_ID = 'server-config';
const CUSTOM_URL_KEY = 'custom-server-url';
const RETIRED_PORT = '3005';
const RETIRED_HOST = buildSetting('NORVO_RETIRED_SERVER_HOST').toLowerCase();

const store = openKeyValueStore(STORE_ID);
const listeners = createListeners<[generation: number]>('server address');
let generation = 0;
/** The stored text that was found usable last: the address is read for every request and every image. */
let acceptedCustomUrl: string | null = null;

const defaultServerUrl = getDefaultServerUrl();
const presetServerUrl = readPresetServerUrl();
/** A browser page of a build without a server belongs to the server that serves it. */
const deploymentOrigin = defaultServerUrl === '' && !isTauri() ? pageOrigin() : null;

// The address is read from a store that all windows share, so a choice in one of them is a choice in all.
if (deploymentOrigin === null) onChangeElsewhere(STORE_ID, CUSTOM_URL_KEY, announceChange);

export function getOptionalPelluServerUrl(): string | null {
  return normalizeServerEndpoint(buildSetting('NORVO_PELLU_SERVER_URL'));
}

export function getBundledProductionPelluServerUrl(): string | null {
  return typeof config.serverUrl === 'string' ? normalizeServerEndpoint(config.serverUrl) : null;
}

/** Empty when the build has no server. */
export function getDefaultServerUrl(): string {
  return getOptionalPelluServerUrl() ?? getBundledProductionPelluServerUrl() ?? '';
}

/** The effective server address, to which callers append their paths; empty when there is none. */
export function getServerUrl(): string {
  if (deploymentOrigin !== null) return deploymentOrigin;
  const custom = store.getString(CUSTOM_URL_KEY);
  if (custom !== undefined) {
    if (custom === acceptedCustomUrl) return custom;
    const url = trimTrailingSlashes(custom.trim());
    if (!isRetiredAddress(url) && validateServerUrl(url).valid) {
      acceptedCustomUrl = url;
      return url;
    }
    store.delete(CUSTOM_URL_KEY);
  }
  return defaultServerUrl || presetServerUrl;
}

/** Chooses a custom server, or the build's own with null. Fails with a text for the user when the URL won't do. */
export function setServerUrl(url: string | null): void {
  if (isWebDeployment()) throw new Error('Web server is fixed to the deployment origin');
  const chosen = trimTrailingSlashes(url?.trim() ?? '');
  if (chosen === '') {
    store.delete(CUSTOM_URL_KEY);
  } else {
    const verdict = validateServerUrl(chosen);
    if (!verdict.valid) throw new Error(verdict.error);
    store.set(CUSTOM_URL_KEY, chosen);
  }
  syncDaemonServerUrl(chosen || null);
  announceChange();
}

/** Incremented by every choice of a server: work begun under an older generation is dropped. */
export function getServerConfigGeneration(): number {
  return generation;
}

export function subscribeServerConfig(listener: ServerConfigListener): () => void {
  return listeners.subscribe(listener);
}

/** The desktop host keeps the credentials of the same server. */
export function syncDaemonServerUrl(url: string | null): void {
  if (!isTauri()) return;
  // A host that can't take the address doesn't undo the user's choice.
  invokeDesktopHost('norvo_auth_set_server_url', { serverUrl: url }).catch(() => {});
}

export function requireServerUrl(url: string = getServerUrl()): string {
  const endpoint = normalizeServerEndpoint(url);
  if (endpoint === null) throw new Error('Server unavailable');
  return endpoint;
}

export function isServerAvailable(url: string = getServerUrl()): boolean {
  return normalizeServerEndpoint(url) !== null;
}

export function isSyncServerConfigured(): boolean {
  return isServerAvailable();
}

export function getHostedConsoleUrl(): string {
  return `${getServerUrl()}/console`;
}

export function isWebDeployment(): boolean {
  return deploymentOrigin !== null;
}

export function isUsingCustomServer(): boolean {
  const custom = isWebDeployment() ? undefined : store.getString(CUSTOM_URL_KEY);
  if (custom === undefined || isRetiredAddress(custom)) return false;
  return trimTrailingSlashes(custom.trim()) !== defaultServerUrl;
}

export function getServerInfo(): ServerInfo {
  const serverUrl = getServerUrl();
  const url = parseUrl(serverUrl);
  const isCustom = isUsingCustomServer();
  if (!url) return { hostname: serverUrl, isCustom };
  return { hostname: url.hostname, ...(url.port ? { port: Number(url.port) } : {}), isCustom };
}

function announceChange(): void {
  generation += 1;
  listeners.emit(generation);
}

function readPresetServerUrl(): string {
  const url = trimTrailingSlashes(buildSetting('NORVO_PRESET_SERVER_URL'));
  return validateServerUrl(url).valid ? url : '';
}

/** Addresses of development servers that older builds stored and that nobody runs any more. */
function isRetiredAddress(text: string): boolean {
  const url = parseUrl(text);
  if (!url || url.hostname === RETIRED_HOST) return true;
  return url.port === RETIRED_PORT && (url.hostname === 'localhost' || url.hostname === '127.0.0.1');
}
