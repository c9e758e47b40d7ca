/** What the server's catalogue offers, as plugins, and together with those that a machine has. */
import { z } from 'zod';
import { lenient, optionalFlag, optionalText } from '@/utils/lenient';
import { normalizeHostPlugin } from './builtinHostPlugins';
import { resolveHostPluginPackageUrl } from './catalogueServer';
import { type HostPlugin, HostPluginSchema } from './hostPlugin';

/**
 * The result lists surfaces in this order, whatever the manifest's order. Recommendations also
 * stand among a manifest's surfaces but are read separately.
 */
const SURFACES = [
  'externalCli',
  'auth',
  'prompt',
  'mcp',
  'probe',
  'quota',
  'subscription',
  'profilePresets',
] as const;

/**
 * Loose, because fields that aren't declared here, such as `developer`, `category` and
 * `dependencies`, are read from the manifest later; a plain `z.object` would strip them.
 * Unreadable `surfaces` become an empty object, so that lookups in it need no check.
 */
const PluginCatalogManifestSchema = z.looseObject({
  id: optionalText,
  /** "builtin" for what comes with the machine's software. */
  origin: optionalText,
  autoInstall: optionalFlag,
  title: optionalText,
  description: optionalText,
  icon: optionalText,
  color: optionalText,
  defaultEnabled: optionalFlag,
  version: optionalText,
  featured: optionalFlag,
  package: lenient(z.object({ source: optionalText, channel: optionalText, indexUrl: optionalText })),
  /** The settings of each surface through which the plugin acts. */
  surfaces: z.record(z.string(), z.unknown()).catch({}),
});

/**
 * Without an id or a manifest the whole entry is unreadable.
 */
const PluginCatalogEntrySchema = z.object({
  id: z.string().min(1),
  latestVersion: optionalText,
  /** May be relative to the catalogue's server. */
  indexEndpoint: optionalText,
  manifest: PluginCatalogManifestSchema,
});

/** Null for an entry that can't be read, and for plugins that come with the machine's software. */
export function catalogEntryToHostPluginItem(entry: unknown, catalogueServerUrl: string): HostPlugin | null {
  // `data` is undefined when the check fails, so a malformed entry gives null and doesn't throw.
  const read = PluginCatalogEntrySchema.safeParse(entry).data;
  if (!read) return null;
  const { manifest, latestVersion, indexEndpoint } = read;
  const isBuiltin = manifest.origin === 'builtin';
  const autoInstall = manifest.autoInstall === true;
  // A built-in plugin stays when it is marked for automatic installation, and then keeps the
  // origin "builtin".
  if (isBuiltin && !autoInstall) return null;

  // A blank id in the manifest counts as missing: " own " gives "own", while spaces alone give the
  // entry's id.
  const id = manifest.id?.trim() || read.id;
  const { surfaces } = manifest;
  const version = latestVersion || manifest.version;
  // The first address that isn't empty wins. The default path uses the entry's id, not the
  // manifest's, and encodes it so that "a/b" stays one segment, "a%2Fb".
  const indexUrl =
    indexEndpoint || manifest.package?.indexUrl || `/v1/plugins/${encodeURIComponent(read.id)}/index`;
  // `releases` starts empty, and `latestHostPluginRelease` finds nothing in it, so the package
  // can't be installed automatically until its index has been read.
  return HostPluginSchema.parse({
    id,
    name: manifest.title || id,
    description: manifest.description,
    icon: manifest.icon || 'cube-outline',
    color: manifest.color || '#888888',
    enabledByDefault: manifest.defaultEnabled === true,
    enabled: false,
    status: 'disabled',
    capabilities: [],
    surfaces: SURFACES.filter((name) => surfaces[name]),
    vendors: ['Norvo'],
    recommendations: Array.isArray(surfaces.recommendations)
      ? surfaces.recommendations
      : manifest.recommendations,
    auth: surfaces.auth ?? null,
    externalCli: surfaces.externalCli ?? null,
    probe: surfaces.probe ?? null,
    quota: surfaces.quota ?? null,
    subscription: surfaces.subscription ?? null,
    profilePresets: surfaces.profilePresets ?? null,
    package: {
      source: manifest.package?.source || 'oss',
      channel: manifest.package?.channel || 'stable',
      latestVersion: version ?? '',
      indexUrl: resolveHostPluginPackageUrl(indexUrl, catalogueServerUrl) ?? '',
      releases: [],
    },
    installed: false,
    developer: manifest.developer,
    category: manifest.category,
    website: manifest.website,
    iconUrl: manifest.iconUrl,
    version,
    featured: manifest.featured === true,
    autoInstall,
    dependencies: manifest.dependencies,
    origin: isBuiltin ? 'builtin' : 'store',
  });
}

/** The machine's plugins first, then those that it could install. */
export function mergeHostPluginsWithCatalog(
  machinePlugins: readonly HostPlugin[],
  catalogueItems: readonly HostPlugin[],
): HostPlugin[] {
  // When two items share an id, the later one replaces the earlier but keeps its place in the
  // order.
  const items = new Map(catalogueItems.map((item) => [item.id, item]));
  const own = new Set(machinePlugins.map(({ id }) => id));
  return [
    ...machinePlugins.map((plugin) => {
      const item = items.get(plugin.id);
      // The origin is settled before merging, because `merged` relies on it to recognise a
      // built-in plugin.
      return item ? merged(normalizeHostPlugin(plugin), item) : normalizeHostPlugin(plugin);
    }),
    ...[...items.values()].filter(({ id }) => !own.has(id)).map(normalizeHostPlugin),
  ];
}

/** The machine decides what the plugin does and in which state it is, the catalogue how it is presented and installed. */
function merged(plugin: HostPlugin, item: HostPlugin): HostPlugin {
  // Fields that aren't named here, such as `enabled`, `installed` and `auth`, remain the
  // machine's. `||` lets an empty text fall back to the machine's, while `??` lets an explicit
  // false from the catalogue count. Recommendations and `subscription` go the other way: the
  // catalogue only fills in what the machine lacks. A plugin of the origin "user" becomes "store"
  // here, since the catalogue offers it too. `package` is taken as a whole, never mixed field by
  // field.
  return {
    ...plugin,
    name: item.name || plugin.name,
    description: item.description || plugin.description,
    icon: item.icon || plugin.icon,
    color: item.color || plugin.color,
    developer: item.developer ?? plugin.developer,
    category: item.category ?? plugin.category,
    website: item.website ?? plugin.website,
    privacyUrl: item.privacyUrl ?? plugin.privacyUrl,
    termsUrl: item.termsUrl ?? plugin.termsUrl,
    version: item.version ?? plugin.version,
    featured: item.featured ?? plugin.featured,
    autoInstall: item.autoInstall ?? plugin.autoInstall,
    dependencies: item.dependencies ?? plugin.dependencies,
    iconUrl: item.iconUrl ?? plugin.iconUrl,
    bannerUrl: item.bannerUrl ?? plugin.bannerUrl,
    mcpServers: item.mcpServers ?? plugin.mcpServers,
    bundledSkills: item.bundledSkills ?? plugin.bundledSkills,
    origin: plugin.origin === 'builtin' ? 'builtin' : 'store',
    recommendations: plugin.recommendations.length > 0 ? plugin.recommendations : item.recommendations,
    subscription: plugin.subscription ?? item.subscription ?? null,
    package: item.package ?? plugin.package,
  };
}
