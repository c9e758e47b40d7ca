/** Some plugins need platforms that can't be reached from every region. This describes which region reaches which. */
import type { HostPlugin } from '@/sync/hostPlugins/hostPlugin';
import type { SiteRegion } from '@/sync/machines/hostedMachines';

/** Display names of the platforms and regions. */
export type RegionPlatformSupport = {
  restricted: { platforms: string[]; regions: string[] }[];
  universal: string[];
};

export function pluginTitleMap(
  plugins: readonly Pick<HostPlugin, 'id' | 'name'>[],
): ReadonlyMap<string, string> {
  return new Map(plugins.map(({ id, name }) => [id, name]));
}

/** Returns null if the server doesn't report this for each region. */
export function describeRegionPlatformSupport(
  regions: readonly SiteRegion[],
  pluginTitles: ReadonlyMap<string, string>,
): RegionPlatformSupport | null {
  if (regions.some(({ platforms }) => !platforms)) return null;
  const universal: string[] = [];
  const restricted = new Map<string, RegionPlatformSupport['restricted'][number]>();
  for (const id of new Set(regions.flatMap(({ platforms = [] }) => platforms))) {
    const title = pluginTitles.get(id) ?? id;
    const inRegions = regions.filter(({ platforms }) => platforms?.includes(id));
    if (inRegions.length === regions.length) {
      universal.push(title);
      continue;
    }
    const key = inRegions.map(({ regionId }) => regionId).join(' ');
    const entry = restricted.get(key) ?? { platforms: [], regions: inRegions.map(regionName) };
    entry.platforms.push(title);
    restricted.set(key, entry);
  }
  return { restricted: [...restricted.values()], universal };
}

export function regionName({ label, regionId }: SiteRegion): string {
  return label || regionId;
}
