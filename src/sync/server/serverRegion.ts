/** Which official cloud region the app points at. */
import { OFFICIAL_CLOUD_URLS, type OfficialRegion } from '@/config/officialClouds';
import { officialCloudOrigins, parseServerEndpoint } from './endpointPolicy';
import {
  getDefaultServerUrl,
  getServerUrl,
  isUsingCustomServer,
  isWebDeployment,
  setServerUrl,
} from './serverConfig';

export type ServerRegion = OfficialRegion | 'custom';

/**
 * Returns the address of the server in use after the call. A web deployment keeps its own: nothing
 * is stored there, and the region is ignored.
 */
export function setOfficialCloudRegion(region: OfficialRegion): string {
  if (isWebDeployment()) return getServerUrl();
  const url = OFFICIAL_CLOUD_URLS[region];
  // The default server is stored as null, not as an address, while the caller gets the full
  // address either way.
  setServerUrl(url === getDefaultServerUrl() ? null : url);
  return url;
}

/** Goes by the host alone, whatever its scheme, port or leading "www.". */
export function getOfficialCloudRegion(url: string = getServerUrl()): ServerRegion {
  // Undefined on the web as well as for an address that can't be parsed. The next line must settle
  // both before the hosts are compared.
  const host = isWebDeployment() ? undefined : hostOf(url);
  if (host === undefined) return 'custom';
  if (host === hostOf(OFFICIAL_CLOUD_URLS.cn)) return 'cn';
  return host === hostOf(OFFICIAL_CLOUD_URLS.global) ? 'global' : 'custom';
}

/** The region to offer on the first run. */
export function resolveInitialOfficialRegion(locale?: string | null): OfficialRegion {
  const language = locale?.trim().toLowerCase();
  // " zh-TW " gives "cn" and "de" gives "global"; a missing or blank locale falls through to the
  // default server.
  if (language) return language.startsWith('zh') ? 'cn' : 'global';
  return getDefaultServerUrl() === OFFICIAL_CLOUD_URLS.global ? 'global' : 'cn';
}

export function isCustomNonOfficialServer(): boolean {
  return isWebDeployment() || (isUsingCustomServer() && getOfficialCloudRegion() === 'custom');
}

export function isOfficialHostedCloud(): boolean {
  // Compares the whole origin, where getOfficialCloudRegion goes by the host alone.
  const origin = parseServerEndpoint(getServerUrl())?.url.origin;
  return origin !== undefined && officialCloudOrigins().includes(origin);
}

function hostOf(url: string): string | undefined {
  return parseServerEndpoint(url)?.url.hostname.replace(/^www\./, '');
}
