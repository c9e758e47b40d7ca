/** Which websites the user's own entries may open, and where a visit of one may lead. */
import { parseUrl } from '../server/endpointPolicy';

const URL_MAX_CHARS = 2048;
const NUMERIC_HOST = /^\d+(\.\d+){0,3}$/;

/** A site of the public internet. One of the local network could reach what trusts everyone in there. */
export function isAllowedHttpsUrl(url: unknown): url is string {
  if (typeof url !== 'string' || url.length > URL_MAX_CHARS) return false;
  const parsed = parseUrl(url);
  if (parsed?.protocol !== 'https:' || parsed.username || parsed.password) return false;
  // "localhost." is the same host as "localhost".
  const host = parsed.hostname.toLowerCase().replace(/\.$/, '');
  const isLocal = host === 'localhost' || host.endsWith('.localhost') || host.endsWith('.local');
  return !isLocal && !host.includes(':') && !NUMERIC_HOST.test(host) && host.includes('.');
}

/** "external" leaves the site that was opened. */
export function classifyUrlNavigation(opened: string, requested: string): 'allow' | 'external' | 'block' {
  const [from, to] = [parseUrl(opened), parseUrl(requested)];
  if (!from || !to || !isAllowedHttpsUrl(requested)) return 'block';
  return from.hostname === to.hostname ? 'allow' : 'external';
}
