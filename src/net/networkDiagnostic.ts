/** Works out from the text of a failure whether the server was out of reach, and why. */
import { isLoopbackHost, parseUrl } from '@/sync/server/endpointPolicy';
import { LOST_REQUEST, loadErrorText } from '@/utils/loadError';

export type NetworkFailureKind = 'proxy-refused' | 'server-timeout' | 'server-network' | 'other';

const PROXY_PATTERNS = [
  /ERR_(?:PROXY|SOCKS|TUNNEL)_CONNECTION_FAILED/i,
  /proxy\s*connect/i,
  /Unable\s+to\s+connect\s+to\s+proxy/i,
  /ECONNREFUSED\s+(?:127\.0\.0\.1|localhost|::1)/i,
  /tcp\s+connect\s+error:.*(?:127\.0\.0\.1|localhost|::1):\d+.*(?:refused|拒绝)/i,
];

const TIMEOUT_PATTERNS = [
  /ERR_(?:CONNECTION_)?TIMED_OUT/i,
  /timed?\s*out/i,
  /AbortError/i,
  /deadline\s+has\s+elapsed/i,
  /超时/,
];

const NETWORK_PATTERNS = [
  // Quoted by a host or a proxy, these messages come in any letter case.
  new RegExp(LOST_REQUEST, 'i'),
  /NetworkError/i,
  /ERR_(?:NAME_NOT_RESOLVED|INTERNET_DISCONNECTED|ADDRESS_UNREACHABLE)/i,
  /ERR_CONNECTION_(?:REFUSED|RESET|CLOSED|ABORTED|FAILED)/i,
  /ENOTFOUND|ECONNRESET|ECONNREFUSED|EHOSTUNREACH|ENETUNREACH/i,
  /dns\s+error|socket\s+hang\s+up/i,
  /(?:Unable\s+to|Could\s+not)\s+connect/i,
  /网络请求失败|无法连接/,
];

/** The failure's words and those of its causes. Never throws. */
export function extractErrorText(failure: unknown): string {
  const parts: string[] = [];
  // An error can be its own cause.
  const seen = new Set<unknown>();
  for (
    let link = failure;
    link != null && !seen.has(link);
    link = link instanceof Error ? link.cause : null
  ) {
    seen.add(link);
    parts.push(loadErrorText(link).trim());
  }
  return parts.filter(Boolean).join(' — ');
}

export function classifyNetworkFailure(failure: unknown, serverUrl = ''): NetworkFailureKind {
  const text = extractErrorText(failure);
  const matches = (pattern: RegExp) => pattern.test(text);
  if (PROXY_PATTERNS.some(matches)) {
    // A refusal by this computer comes from a proxy, unless the server itself runs here.
    const serverItself =
      isLoopbackHost(parseUrl(serverUrl)?.hostname ?? '') &&
      matches(/ECONNREFUSED/i) &&
      !matches(/proxy|SOCKS|TUNNEL/i);
    return serverItself ? 'server-network' : 'proxy-refused';
  }
  if (TIMEOUT_PATTERNS.some(matches)) return 'server-timeout';
  return NETWORK_PATTERNS.some(matches) ? 'server-network' : 'other';
}
