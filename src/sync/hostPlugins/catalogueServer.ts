/** Where the catalogue of host plugins is published, and what addresses in it are relative to. */

import { refusalError } from '@/utils/rpcError';
import { machineGetMarketConfig } from '../ops/marketsAndAgents';
import { officialCloudOrigins, privateDeploymentPolicy } from '../server/endpointPolicy';
import { getServerUrl } from '../server/serverConfig';

const CATALOG_PATH = '/v1/plugins';
/** People paste the catalogue's own address as that of its server. */
const CATALOG_ENDING = /(?:\/v1\/plugins|\/)+$/i;

/** The address without the catalogue's path; empty when there is no server. */
export function getPluginCatalogServerUrl(serverUrl?: string): string {
  if (privateDeploymentPolicy()) return normalized(serverUrl ?? '') || normalized(getServerUrl());
  return normalized(serverUrl ?? getServerUrl()) || normalized(officialCloudOrigins()[0] ?? '');
}

/** A private deployment uses the market that the machine is set to. Rejects when the machine doesn't report it. */
export async function resolvePluginCatalogServerUrl(
  machineId?: string | null,
  serverUrl?: string,
): Promise<string> {
  if (!machineId || !privateDeploymentPolicy()) return getPluginCatalogServerUrl(serverUrl);
  const { success, error, markets } = await machineGetMarketConfig(machineId);
  if (success !== true) throw refusalError(error || 'Unable to read daemon marketplace configuration');
  const market = markets.find(({ marketType }) => marketType === 'plugin');
  return getPluginCatalogServerUrl(market?.url || serverUrl);
}

export function pluginCatalogEndpoint(serverUrl: string): string {
  const server = normalized(serverUrl);
  return server && server + CATALOG_PATH;
}

/** Null for an empty address. */
export function resolveHostPluginPackageUrl(address: string | undefined, serverUrl?: string): string | null {
  if (!address) return null;
  if (/^https?:\/\//i.test(address)) return address;
  const base = `${getPluginCatalogServerUrl(serverUrl)}/`;
  try {
    return new URL(address, base).href;
  } catch {
    return base + address.replace(/^\//, '');
  }
}

function normalized(serverUrl: string): string {
  return serverUrl.trim().replace(CATALOG_ENDING, '');
}
