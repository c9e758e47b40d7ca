/** The plugins that the server offers, and the releases of each. All of it is read without credentials. */
import { z } from 'zod';
import { publicFetch } from '@/net/publicFetch';
import { asJsonObject } from '@/utils/json';
import { listOf, optionalText } from '@/utils/lenient';
import { openStoreOnce } from '../cache/openStoreOnce';
import { parseUrl, privateDeploymentPolicy } from '../server/endpointPolicy';
import { createPluginCatalogFetcher } from './catalogueFetcher';
import { catalogEntryToHostPluginItem } from './catalogueMerge';
import {
  getPluginCatalogServerUrl,
  pluginCatalogEndpoint,
  resolveHostPluginPackageUrl,
} from './catalogueServer';
import { type HostPlugin, type HostPluginPackage, ReleaseSchema } from './hostPlugin';

const IndexSchema = z.object({ latestVersion: optionalText, releases: listOf(ReleaseSchema).optional() });

const fetcher = createPluginCatalogFetcher({
  // The fetcher has a deadline of its own.
  fetch: (address, request) => publicFetch(address, { ...request, timeoutMs: null }),
  store: openStoreOnce('plugin-catalog-cache'),
});

/** Empty when the catalogue can't be read. Fails where a private deployment has none. */
export async function fetchPluginCatalog(serverUrl: string): Promise<HostPlugin[]> {
  const server = getPluginCatalogServerUrl(serverUrl);
  if (!server) {
    if (!privateDeploymentPolicy()) return [];
    throw new Error('Plugin marketplace is disabled: daemon configuration provides no URL');
  }
  try {
    return itemsOf(asJsonObject(await fetcher.get(pluginCatalogEndpoint(server))), server);
  } catch {
    // The machine's own plugins can be used without it.
    return [];
  }
}

/** Several parts of a screen ask for the same document, and a phone takes a while to read a long one. */
const readDocuments = new WeakMap<object, HostPlugin[]>();

function itemsOf(document: Record<string, unknown>, server: string): HostPlugin[] {
  const known = readDocuments.get(document);
  if (known) return known;
  const entries: unknown[] = Array.isArray(document.plugins) ? document.plugins : [];
  const items = entries.flatMap((entry) => catalogEntryToHostPluginItem(entry, server) ?? []);
  readDocuments.set(document, items);
  return items;
}

export function invalidatePluginCatalog(): void {
  fetcher.invalidate();
}

/** The package with its releases. Fails when its index can't be read. */
export async function fetchHostPluginPackageIndex(
  published: HostPluginPackage,
  serverUrl?: string,
): Promise<HostPluginPackage> {
  const indexUrl = resolveHostPluginPackageUrl(published.indexUrl, serverUrl);
  if (!indexUrl) return published;
  const response = await publicFetch(indexUrl, { cache: 'no-store' });
  if (!response.ok) throw new Error(`Failed to refresh plugin index: HTTP ${response.status}`);
  const { latestVersion, releases } = IndexSchema.parse(await response.json());

  const base = parseUrl(indexUrl)?.origin ?? getPluginCatalogServerUrl(serverUrl);
  const absolute = (address: string | undefined) => address && absoluteUrl(address, base);
  return {
    ...published,
    latestVersion: latestVersion || published.latestVersion,
    releases: (releases ?? published.releases).map(({ version, platforms }) => ({
      version,
      platforms: platforms.map(
        ({ platform, manifestUrl, manifestEndpoint, archiveUrl, downloadEndpoint, sha256 }) => ({
          platform,
          manifestUrl: absolute(manifestUrl || manifestEndpoint),
          archiveUrl: absolute(archiveUrl || downloadEndpoint),
          manifestEndpoint,
          downloadEndpoint,
          sha256,
        }),
      ),
    })),
  };
}

/** Undefined for a text that is no address. */
function absoluteUrl(address: string, base: string): string | undefined {
  try {
    return new URL(address, base).href;
  } catch {
    return undefined;
  }
}

/** A plugin whose index can't be read keeps the package that it has. */
export function refreshHostPluginPackageIndexes(
  plugins: readonly HostPlugin[],
  serverUrl: string,
): Promise<HostPlugin[]> {
  return Promise.all(
    plugins.map(async (plugin) => {
      if (!plugin.package?.indexUrl) return plugin;
      try {
        return { ...plugin, package: await fetchHostPluginPackageIndex(plugin.package, serverUrl) };
      } catch {
        return plugin;
      }
    }),
  );
}
