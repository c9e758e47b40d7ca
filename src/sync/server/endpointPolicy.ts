/** Which server addresses the app may talk to under this edition's policy. */
import { currentEdition } from '@/config/editions';

export type ServerUrlVerdict = { valid: true } | { valid: false; error: string };

const LOOPBACK_HOSTS: ReadonlySet<string> = new Set(['localhost', '127.0.0.1', '::1', '[::1]']);

/**
 * The address is kept as typed and paths are appended to it, so it must be more than parseable: a bare "?"
 * or "#" would swallow every path, and the URL parser silently repairs blanks, backslashes and missing slashes.
 */
const ENDPOINT_TEXT = /^https?:\/\/[^/\s\\?#][^\s\\?#]*$/i;

/** The address without trailing slashes, and as a parsed URL; null when no server can stand there. */
export function parseServerEndpoint(text: string | null | undefined): { endpoint: string; url: URL } | null {
  const trimmed = text?.trim() ?? '';
  const url = ENDPOINT_TEXT.test(trimmed) ? parseUrl(trimmed) : null;
  if (!url?.hostname || url.username || url.password) return null;
  if (url.hostname === 'invalid' || url.hostname.endsWith('.invalid')) return null;
  return { endpoint: trimTrailingSlashes(trimmed), url };
}

export function normalizeServerEndpoint(text: string | null | undefined): string | null {
  return parseServerEndpoint(text)?.endpoint ?? null;
}

export function validateServerUrl(text: string | null | undefined): ServerUrlVerdict {
  const url = parseServerEndpoint(text)?.url;
  if (!url) return { valid: false, error: 'Invalid server URL' };
  if (url.pathname !== '/' && url.pathname !== '') {
    return { valid: false, error: 'Server URL must not contain a path' };
  }
  if (!serverSchemeAllowed(url.protocol, url.hostname)) return { valid: false, error: serverSchemeError() };
  return { valid: true };
}

export function isLoopbackHost(hostname: string): boolean {
  return LOOPBACK_HOSTS.has(hostname.toLowerCase());
}

export function serverSchemeAllowed(protocol: string, hostname: string): boolean {
  if (protocol === 'https:') return true;
  const host = hostname.trim().toLowerCase();
  return protocol === 'http:' && host !== '' && (LOOPBACK_HOSTS.has(host) || privateDeploymentPolicy());
}

export function serverSchemeError(): string {
  return privateDeploymentPolicy()
    ? 'Server URL must use http:// or https://'
    : 'Server URL must use HTTPS; HTTP is allowed only for loopback development';
}

/** A private deployment asks for its server's address; the other editions have it built in. */
export function privateDeploymentPolicy(): boolean {
  return currentEdition.client.serverUrlPolicy !== 'baked';
}

export function officialCloudOrigins(): readonly string[] {
  return currentEdition.client.officialCloudOrigins;
}

/** Whether the host is on a private, loopback or link-local network, as far as its name shows. */
export function isPrivateNetworkHost(hostname: string): boolean {
  const host = hostname.trim().toLowerCase();
  if (host === '' || LOOPBACK_HOSTS.has(host)) return host !== '';
  if (host.includes(':') || host.startsWith('[')) {
    return /^\[?(f[cd][0-9a-f]{2}|fe[89ab][0-9a-f]):/.test(host);
  }
  if (/^\d{1,3}(\.\d{1,3}){3}$/.test(host)) return isPrivateIpv4(host.split('.').map(Number));
  return !host.includes('.') || /\.(local|internal|intranet|lan|corp|home\.arpa)$/.test(host);
}

function isPrivateIpv4(groups: number[]): boolean {
  const [first = 0, second = 0] = groups;
  if (groups.some((group) => group > 255)) return false;
  if (first === 10 || first === 127) return true;
  if (first === 172) return second >= 16 && second <= 31;
  if (first === 100) return second >= 64 && second <= 127;
  return (first === 192 && second === 168) || (first === 169 && second === 254);
}

export function parseUrl(text: string): URL | null {
  try {
    return new URL(text);
  } catch {
    return null;
  }
}

export function trimTrailingSlashes(text: string): string {
  return text.replace(/\/+$/, '');
}
