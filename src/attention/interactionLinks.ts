/** Links that open a request of an agent from outside its conversation, and the app's own route to it. */
import { parseUrl, trimTrailingSlashes } from '@/sync/server/endpointPolicy';
import { isInteractionId, parseInteractionLocator } from '@/sync/transcript/items/interactionRequests';
import { APP_LINK_SCHEMES } from '@/utils/externalLinks';

/** Without a request id the link only leads to the machine. */
export type InteractionTarget = { machineId: string; requestId?: string };

const ENTRY_ROUTE = '/interact';
const LOOPBACK_HOSTS: ReadonlySet<string> = new Set(['127.0.0.1', 'localhost', '[::1]']);

/** Read as a text: browsers disagree on where the URL of an unknown scheme has its host. */
const DEEP_LINK = /^([A-Za-z-]+):\/\/interact\/?(?:\?([^#]*))?$/;

export function parseInteractionTarget(parameters: {
  machine?: unknown;
  request?: unknown;
}): InteractionTarget | null {
  const { machine, request } = parameters;
  if (!isInteractionId(machine)) return null;
  if (request === undefined) return { machineId: machine };
  return isInteractionId(request) ? { machineId: machine, requestId: request } : null;
}

/** @param base the address of the web app */
export function buildInteractionLink(base: string, target: InteractionTarget): string {
  const checked = parseInteractionTarget({ machine: target.machineId, request: target.requestId });
  if (!checked) throw new Error('Invalid interaction target');
  return entryAddress(new URL(base)) + queryOf(checked);
}

export function buildInteractionDeepLink(value: unknown): string {
  const locator = parseInteractionLocator(value);
  if (!locator) throw new Error('Invalid interaction locator');
  const { version, machineId, requestId } = locator;
  const query = new URLSearchParams({ v: String(version), machine: machineId, request: requestId });
  return `norvo-host://interact?${query}`;
}

export function interactionRouteFromDeepLink(link: string): string | null {
  const [, scheme = '', query = ''] = DEEP_LINK.exec(link.trim()) ?? [];
  const parameters = APP_LINK_SCHEMES.has(scheme.toLowerCase())
    ? readParameters(query, ['v', 'machine', 'request'])
    : null;
  if (parameters?.v !== '1' || parameters.request === undefined) return null;
  return routeTo(parseInteractionTarget(parameters));
}

/** @param base the address of the web app */
export function interactionRouteFromLink(link: string, base: string): string | null {
  const url = parseUrl(link);
  const baseUrl = parseUrl(base);
  if (!url || !baseUrl || !isEntryBase(baseUrl)) return null;
  if (url.username || url.password || url.hash) return null;
  if (url.origin + url.pathname !== entryAddress(baseUrl)) return null;
  const parameters = readParameters(url.search, ['machine', 'request']);
  return parameters && routeTo(parseInteractionTarget(parameters));
}

export function isInteractionEntryRoute(path: string | null | undefined): boolean {
  return path === ENTRY_ROUTE || path === `${ENTRY_ROUTE}/`;
}

/** Whether the app, opened on the first path, shows the current one without its usual frame. */
export function rendersStandaloneInteraction(
  firstPath: string | null | undefined,
  currentPath: string | null | undefined,
): boolean {
  return isInteractionEntryRoute(firstPath) && isInteractionEntryRoute(currentPath);
}

function entryAddress(base: URL): string {
  if (!isEntryBase(base)) throw new Error('Invalid interaction web base');
  return base.origin + trimTrailingSlashes(base.pathname) + ENTRY_ROUTE;
}

function isEntryBase(base: URL): boolean {
  const isSafe =
    base.protocol === 'https:' || (base.protocol === 'http:' && LOOPBACK_HOSTS.has(base.hostname));
  return isSafe && !(base.username || base.password || base.search || base.hash);
}

function routeTo(target: InteractionTarget | null): string | null {
  return target && ENTRY_ROUTE + queryOf(target);
}

function queryOf({ machineId, requestId }: InteractionTarget): string {
  return `?${new URLSearchParams({ machine: machineId, ...(requestId && { request: requestId }) })}`;
}

/** Null when the query holds a parameter twice, or one that doesn't belong there. */
function readParameters<Name extends string>(
  query: string,
  names: readonly Name[],
): Partial<Record<Name, string>> | null {
  const parameters: Partial<Record<Name, string>> = {};
  for (const [key, value] of new URLSearchParams(query)) {
    const name = names.find((known) => known === key);
    if (!name || parameters[name] !== undefined) return null;
    parameters[name] = value;
  }
  return parameters;
}
