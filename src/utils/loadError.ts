/** Classifies the failures of pages and actions on the way to a machine or the server, and words them for a person. */
import { settleWithin } from '@/net/withTimeout';
import { errorText } from './errorText';
import { RpcError, type RpcErrorKind } from './rpcError';

export type LoadErrorClass = 'auth' | 'timeout' | 'offline' | 'network' | 'failed';

/** How long a page's data may take. */
export const PAGE_LOAD_TIMEOUT_MS = 45_000;

/** The messages of browsers and phones for a request without a response. WebKit only says "Load failed". */
export const LOST_REQUEST = new RegExp(
  [
    'Failed to fetch',
    'Load failed',
    'Network request failed',
    'NetworkError when attempting to fetch resource',
    'network error',
    'fetch failed',
    'The network connection was lost',
    'The Internet connection appears to be offline',
    'Could not connect to the server',
    'A server with the specified hostname could not be found',
  ]
    // Some messages name the server after these words.
    .map((words) => String.raw`\b${words}\b(?: \([^)]*\))?\.?`)
    .join('|'),
);

const SIGN_IN_EXPIRED = /Authentication expired|\b401\b|\b403\b|unauthori[sz]ed|forbidden|登录已过期/i;

/** In this order: a machine that timed out may also be called offline. */
const SIGNS: readonly [LoadErrorClass, RegExp][] = [
  ['auth', SIGN_IN_EXPIRED],
  ['timeout', /timed?\s*out|ETIMEDOUT|超时/i],
  [
    'offline',
    /machine.*offline|offline.*machine|Target socket disconnected|RPC method not available|not online|离线/i,
  ],
  [
    'network',
    /Loading chunk|dynamically imported module|Importing a module script failed|Socket not connected|socket has been disconnected|source retired|Server unavailable|network|fetch failed|ECONNRESET|ECONNREFUSED|ENOTFOUND|connection (reset|refused|closed)|网络/i,
  ],
  ['network', LOST_REQUEST],
];

const CALL_FAILURES: Partial<Record<RpcErrorKind, LoadErrorClass>> = {
  'machine-offline': 'offline',
  'machine-not-connected': 'offline',
  'machine-disconnected': 'offline',
  unsent: 'network',
  disconnected: 'network',
  timeout: 'timeout',
};

const BARE_TRANSPORT_MESSAGE =
  /^\s*(Error:\s*)?(operation has timed out|Request timeout|((The|Network) )?request timed out\.?|[^\n]{1,60} timed out after \d+ms|Socket not connected|socket has been disconnected|RPC source retired during acknowledgement|Server unavailable|Target socket disconnected|Target machine is offline: \S+|RPC method not available|timeout)\s*$/i;

/** A part of the app's own code that did not load. The message also names its address. */
const LOST_CODE = String.raw`Loading (?:CSS )?chunk \S+ failed\.?(?:\s*\([^)]*\))?`;

const BARE_LOST_REQUEST = new RegExp(`^\\s*(?:\\w*Error:\\s*)?(?:${LOST_REQUEST.source}|${LOST_CODE})\\s*$`);

/** Everything a failure says, for the details of a failed page: empty for none, JSON for a plain record. */
export function loadErrorText(value: unknown): string {
  if (value == null) return '';
  if (typeof value === 'string') return value;
  if (value instanceof Error) return errorText(value) || value.name;
  try {
    return JSON.stringify(value) ?? String(value);
  } catch {
    return errorText(value);
  }
}

export function classifyLoadError(value: unknown): LoadErrorClass {
  // The text of a machine's refusal may mention timeouts and connections, too.
  if (value instanceof RpcError) {
    return CALL_FAILURES[value.kind] ?? (SIGN_IN_EXPIRED.test(value.message) ? 'auth' : 'failed');
  }
  const text = loadErrorText(value);
  return SIGNS.find(([, sign]) => sign.test(text))?.[0] ?? 'failed';
}

/** Whether the connection failed. Another try may help then, since nothing is wrong with the request. */
export function isConnectionFailure(value: unknown): boolean {
  return ['timeout', 'offline', 'network'].includes(classifyLoadError(value));
}

/** Whether the text is only a technical message of the transport, which helps no user. */
export function isBareTransportMessage(text: string | null | undefined): boolean {
  return !!text && (BARE_TRANSPORT_MESSAGE.test(text) || BARE_LOST_REQUEST.test(text));
}

export function humanizeTransportMessage<Message extends string | null | undefined>(
  text: Message,
  translate: (key: `loadError.${LoadErrorClass | 'actionHint'}`) => string,
): Message | string {
  if (!text || !isBareTransportMessage(text)) return text;
  const title = translate(`loadError.${classifyLoadError(text)}`);
  return `${title}\n${translate('loadError.actionHint')}\n\n(${text.trim()})`;
}

/** The load itself goes on after its deadline; what it brings then is dropped. */
export function withLoadTimeout<Result>(load: Promise<Result>, ms: number): Promise<Result> {
  return settleWithin(load, ms, `load timed out after ${ms}ms`);
}
