/** Addresses of pages in the browser pane: which are the app's own, and which are the same page. */
import { isWebLink } from '@/utils/externalLinks';
import { parseUrl } from '../server/endpointPolicy';

const DEVELOPMENT_ORIGIN = 'http://localhost:8081';
/** The pane is a browser of its own, and doesn't know the scheme under which the desktop host serves its windows. */
const HOST_WINDOW = { protocol: 'tauri:', hostname: 'localhost' };
const HOST_ASSET_ORIGIN = 'norvo-app://localhost';

const CEF_NEW_TAB_PATH = '/cef-newtab.html';
const SESSION_PAGE = '/pane/session/';
const PLUGIN_SCHEME = 'norvo-plugin://';
const BLANK_PAGE = 'about:blank';

export const CEF_BROWSER_NEW_TAB_URL = cefPaneAppAssetOrigin() + CEF_NEW_TAB_PATH;

/** The origin from which the pane loads the pages of this app. */
function cefPaneAppAssetOrigin(): string {
  if (typeof location === 'undefined') return DEVELOPMENT_ORIGIN;
  const { protocol, hostname, origin } = location;
  if (protocol === HOST_WINDOW.protocol && hostname === HOST_WINDOW.hostname) return HOST_ASSET_ORIGIN;
  return origin && origin !== 'null' ? origin : DEVELOPMENT_ORIGIN;
}

export function isNorvoNewTabUrl(url: string | null | undefined): boolean {
  const address = url?.trim();
  return !address || address === BLANK_PAGE || ownPathOf(address) === CEF_NEW_TAB_PATH;
}

/** A conversation in a tab of the pane. */
export function isCefPaneSessionUrl(url: string | null | undefined): boolean {
  return url ? (ownPathOf(url)?.startsWith(SESSION_PAGE) ?? false) : false;
}

/** Null for what lies on another origin than the app: any website can have the same paths. */
function ownPathOf(url: string): string | null {
  const origin = cefPaneAppAssetOrigin();
  const address = url.trim();
  const path = address.startsWith(origin) ? address.slice(origin.length) : address;
  return path.startsWith('/') ? path : null;
}

export function buildCefPaneSessionUrl(sessionId: string, machineId?: string): string {
  const query = machineId ? `?machineId=${encodeURIComponent(machineId)}` : '';
  return `${cefPaneAppAssetOrigin()}${SESSION_PAGE}${encodeURIComponent(sessionId)}${query}`;
}

export function isPluginPageUrl(url: string | null | undefined): boolean {
  return url?.startsWith(PLUGIN_SCHEME) ?? false;
}

export function pluginPageUrl(pluginId: string, page: string): string {
  return `${PLUGIN_SCHEME}${encodeURIComponent(pluginId)}/${encodeURIComponent(page)}`;
}

/** These can't be shown by navigating a web page to them. */
export function isPaneAppPageRequiringTab(url: string | null | undefined): boolean {
  return isCefPaneSessionUrl(url) || isPluginPageUrl(url);
}

export function isPaneInternalPageUrl(url: string | null | undefined): boolean {
  return isNorvoNewTabUrl(url) || isPaneAppPageRequiringTab(url);
}

/** A page of the web, and none of the app's own, which may have the same scheme. */
export function isWebPageUrl(url: string | undefined): url is string {
  return !!url && isWebLink(url) && !isPaneInternalPageUrl(url);
}

/** One address for each page: without blanks around it, and the same for everything that means a new tab. */
export function canonicalPanePageUrl(url: unknown, fallback?: string | null): string {
  const address = typeof url === 'string' ? url.trim() : '';
  if (!address || address.toLowerCase() === BLANK_PAGE) {
    return fallback == null ? CEF_BROWSER_NEW_TAB_URL : canonicalPanePageUrl(fallback);
  }
  return isNorvoNewTabUrl(address) ? CEF_BROWSER_NEW_TAB_URL : address;
}

export function isSamePanePage(a: string, b: string): boolean {
  if (a === b) return true;
  const page = pageParts(a);
  return page !== null && page === pageParts(b);
}

export function shouldNavigatePane(target: string | null | undefined, current?: string | null): boolean {
  return !!target && !(current && isSamePanePage(target, current));
}

/** The host is compared and not the origin, which is "null" for every plugin's page. */
function pageParts(url: string): string | null {
  const page = parseUrl(url);
  return page && JSON.stringify([page.protocol, page.host, page.pathname || '/', page.search, page.hash]);
}
