/** Links by which an agent offers an action of a host plugin, and what the plugin answers to one. */
import { isJsonObject, parseJson } from '@/utils/json';
import { namesOtherSite } from '@/utils/routePath';

export type PluginActionLink = {
  machineId: string;
  pluginId: string;
  action: string;
  params: Record<string, unknown>;
};

const ACTION_LINK = /^norvo-host:\/\/plugin-action\/?\?(.*)$/is;
const ROUTE_MAX_CHARS = 512;

export function parsePluginActionLink(link: string): PluginActionLink | null {
  const query = ACTION_LINK.exec(link.trim())?.[1];
  const values = query === undefined ? null : queryValues(query);
  if (!values) return null;
  const [machineId, pluginId, action] = ['machine', 'plugin', 'action'].map((name) =>
    values.get(name)?.trim(),
  );
  const params = parseJson(values.get('params') || '{}');
  return machineId && pluginId && action && isJsonObject(params)
    ? { machineId, pluginId, action, params }
    : null;
}

/** The route that a plugin asks for; null when it could lead out of the app. */
export function pluginInAppRoute(value: unknown): string | null {
  if (typeof value !== 'string' || value.length > ROUTE_MAX_CHARS) return null;
  const isRoute =
    value.startsWith('/') &&
    !namesOtherSite(value) &&
    [...value].every((character) => character >= ' ' && character !== '\\');
  return isRoute ? value : null;
}

export function pluginOpenFallbackUrls(value: unknown, platform: string): string[] {
  if (!isJsonObject(value)) return [];
  const own = Object.hasOwn(value, platform) ? value[platform] : undefined;
  const urls = Array.isArray(own) ? own : value.default;
  return Array.isArray(urls) ? urls.filter((url) => typeof url === 'string' && url !== '') : [];
}

/** Null when a value can't be decoded. */
function queryValues(query: string): Map<string, string> | null {
  const values = new Map<string, string>();
  for (const part of query.split('&')) {
    const equals = part.indexOf('=');
    if (equals < 1) continue;
    try {
      values.set(part.slice(0, equals), decodeURIComponent(part.slice(equals + 1).replaceAll('+', ' ')));
    } catch {
      return null;
    }
  }
  return values;
}
