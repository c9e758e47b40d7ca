/** Which screen a tapped notification opens: none when that screen is showing, and none yet while too little is known. */
import { decodePathPart, routePath } from '@/utils/routePath';
import { trimmedField } from '@/utils/trimmedField';
import type { StorageState } from '../store/types';
import type { WobbaHomeMode } from './homeMode';
import { isOrphanConversation } from './orphanConversations';
import { threadOwnerOfTarget, wobbaById, wobbaOfConversation } from './wobbaLookup';
import type { OpenThreadRef, ThreadsByWobba, WobbaRecord } from './wobbaRecords';
import { sessionHref, wobbaHomeHref, wobbaThreadHref } from './wobbaRoutes';

/** Calls open their own screens. */
const CALL_PUSH_TYPES: ReadonlySet<unknown> = new Set(['live-incoming-call', 'live-assignment']);

/**
 * `sessionId` is always filled, if need be from another id. The optional ids are left out when
 * missing, while `machineId` and `type` are then null.
 */
export type PushOpenPayload = {
  sessionId: string;
  machineId: string | null;
  type: string | null;
  wobbaId?: string;
  threadId?: string;
  requestId?: string;
};

/**
 * A snapshot of what is known at the moment of deciding. After a `wait`, the decision has to be
 * asked for again with a newer snapshot.
 */
export type PushOpenInput = {
  payload: PushOpenPayload;
  homeMode: WobbaHomeMode;
  wobbaMachineId: string | null;
  wobbas: readonly WobbaRecord[];
  /** Whether the personas were fetched for this tap; `threadsLoaded` says the same of their threads. */
  wobbasLoaded: boolean;
  threadsByWobba: ThreadsByWobba;
  threadsLoaded: boolean;
  wide: boolean;
  pathname: string;
  /** The phone's tab, and the conversation that its home shows; an empty one is the default persona's. */
  tab: string;
  selectedSession: string | null;
  /**
   * Consulted in the wide layout only, where a thread opens beside its persona's home and the path
   * stays that of the home.
   */
  openThread: OpenThreadRef | null;
  sessionsById: StorageState['sessions'];
};

/**
 * `home-mode` also stands for a persona machine that isn't known yet.
 */
export type PushWaitReason = 'home-mode' | 'wobbas' | 'threads';

export type PushOpenDecision =
  | { kind: 'noop' }
  | { kind: 'wait'; reason: PushWaitReason }
  | { kind: 'session'; href: string }
  | { kind: 'wobba-home'; wobbaId: string; isDefault: boolean; href: string; selectHomeTab: boolean }
  | (OpenThreadRef & {
      kind: 'wobba-thread';
      isDefault: boolean;
      homeHref: string;
      href: string;
      /**
       * True in the wide layout: the thread then opens at `homeHref`, and on a phone at `href`.
       */
      inPlace: boolean;
    });

/**
 * The two parts are worked out separately, so both can be set, or both null.
 */
export type OpenRequestPlan = { land: PushOpenPayload | null; interactHref: string | null };

export function parsePushOpenPayload(data: unknown): PushOpenPayload | null {
  const field = (name: string) => trimmedField(data, name);
  const [type, wobbaId, threadId, requestId] = ['type', 'wobbaId', 'threadId', 'requestId'].map(field);
  // The most specific id wins: `{ threadId: 'new', wobbaId: 'xena' }` gives the session id `new`,
  // and `{ wobbaId: 'root' }` alone gives `root`.
  const sessionId = field('sessionId') ?? threadId ?? wobbaId;
  if (!sessionId || CALL_PUSH_TYPES.has(type)) return null;
  return {
    sessionId,
    machineId: field('machineId'),
    type: type ?? null,
    ...(wobbaId && { wobbaId }),
    ...(threadId && { threadId }),
    ...(requestId && { requestId }),
  };
}

/** The response that started the app also reaches the listener; both have this key. */
export function pushResponseKey(notificationId: string, actionId: string, data: unknown): string {
  // Data that opens nothing leaves the last part empty, as in `n1|open|`, so such responses still
  // differ by notification and action.
  return [notificationId, actionId, parsePushOpenPayload(data)?.sessionId].join('|');
}

export function pushSessionHref(payload: Pick<PushOpenPayload, 'sessionId' | 'machineId'>): string {
  return sessionHref(payload.sessionId, payload.machineId);
}

/**
 * Null unless both ids are there, since the screen's address needs the two. The values are
 * form-encoded: machine `a b` and request `r1` give `/interact?machine=a+b&request=r1`.
 */
export function interactHref(
  machineId: string | null | undefined,
  requestId: string | null | undefined,
): string | null {
  if (!machineId || !requestId) return null;
  return `/interact?${new URLSearchParams({ machine: machineId, request: requestId })}`;
}

/** A request is answered in its conversation; only one without any gets a screen of its own. */
export function planOpenRequest(request: {
  machineId: string | null;
  requestId: string | null;
  ownerSessionId?: string | null;
}): OpenRequestPlan {
  const { machineId, requestId, ownerSessionId } = request;
  return {
    land: ownerSessionId ? { sessionId: ownerSessionId, machineId, type: 'request' } : null,
    interactHref: interactHref(machineId, requestId),
  };
}

/**
 * The checks run from what needs the least knowledge to what needs the most, and a `wait` is
 * returned only where the data at hand can't settle the target. Moving a `wait` further up would
 * delay taps that can already be answered.
 */
export function pushOpenDecision(input: PushOpenInput): PushOpenDecision {
  const { payload, homeMode, wobbaMachineId, wobbas, threadsByWobba, threadsLoaded } = input;
  const { sessionId, machineId } = payload;
  if (homeMode === 'pending') return { kind: 'wait', reason: 'home-mode' };
  if (homeMode === 'legacy') return openSession(input);
  if (!wobbaMachineId) return { kind: 'wait', reason: 'home-mode' };
  // The personas and threads at hand are those of the persona machine, so a conversation elsewhere
  // opens as a plain session. A payload without a machine is taken to mean the persona machine.
  if (machineId && machineId !== wobbaMachineId) return openSession(input);

  // This comes before the check of `wobbasLoaded` on purpose, as a match in an older list is good
  // enough: `xena-old` leads to `/wobba/xena` before any fetch. A persona named in the payload
  // takes precedence over one found by the conversation.
  const wobba = wobbaById(wobbas, payload.wobbaId) ?? wobbaOfConversation(sessionId, wobbas);
  if (wobba && !payload.threadId) return openHome(wobba, input);
  if (!input.wobbasLoaded) return { kind: 'wait', reason: 'wobbas' };

  const owner = threadOwnerOfTarget(sessionId, payload, threadsByWobba);
  // An owner whose persona is listed settles the target even with older threads, so the alias
  // `xena-alias` opens `xena-task` without waiting. No owner, or one with an unlisted persona, may
  // still change with the fetch.
  if (!threadsLoaded && !wobbaById(wobbas, owner?.wobbaId)) return { kind: 'wait', reason: 'threads' };
  if (owner) return openThread(owner, input);

  // A chat of nobody is hosted by the default persona. This comes last because a thread list that
  // is still incomplete could make an owned thread look like an orphan. A payload that names a
  // persona is never handed to the default one.
  const host = wobbas.find(({ isDefault }) => isDefault);
  return host &&
    !payload.wobbaId &&
    isOrphanConversation(sessionId, input.sessionsById, wobbas, threadsByWobba)
    ? openThread({ wobbaId: host.id, threadId: sessionId }, input)
    : openSession(input);
}

function openSession(input: PushOpenInput): PushOpenDecision {
  const { sessionId } = input.payload;
  // The machine id is left out of this comparison because `isAt` ignores the query; an address
  // with `?machineId=` would never match.
  if (isAt(sessionHref(sessionId), input) || phoneShows(sessionId, input)) return { kind: 'noop' };
  return { kind: 'session', href: pushSessionHref(input.payload) };
}

function openHome(wobba: WobbaRecord, input: PushOpenInput): PushOpenDecision {
  const { id: wobbaId, isDefault, mainThreadId } = wobba;
  const href = wobbaHomeHref(wobba);
  // In the wide layout a thread open beside the home means that the home isn't showing by itself.
  // On a phone the default persona's home matches an empty selection or its main conversation. An
  // empty `mainThreadId` falls back to the payload's id, as an empty string would match the
  // default persona's home for any persona.
  const showing = input.wide
    ? isAt(href, input) && !input.openThread
    : (isDefault && phoneShows('', input)) || phoneShows(mainThreadId || input.payload.sessionId, input);
  if (showing) return { kind: 'noop' };
  // The default persona's home shares `/` with the phone's other tabs, so going to that path isn't
  // enough when, say, `ideas` is selected.
  return { kind: 'wobba-home', wobbaId, isDefault, href, selectHomeTab: !input.wide && isDefault };
}

function openThread({ wobbaId, threadId }: OpenThreadRef, input: PushOpenInput): PushOpenDecision {
  // A persona that isn't in the list counts as not default, so its home address is built from its
  // id.
  const isDefault = wobbaById(input.wobbas, wobbaId)?.isDefault ?? false;
  const homeHref = wobbaHomeHref({ id: wobbaId, isDefault });
  const href = wobbaThreadHref(wobbaId, threadId);
  // The wide layout keeps the home's path and tracks the thread in `openThread`. A phone shows a
  // thread either on its own page or as the selected conversation of the home tab.
  const showing = input.wide
    ? isAt(homeHref, input) && input.openThread?.threadId === threadId
    : isAt(href, input) || phoneShows(threadId, input);
  if (showing) return { kind: 'noop' };
  return { kind: 'wobba-thread', wobbaId, isDefault, threadId, homeHref, href, inPlace: input.wide };
}

function isAt(href: string, { pathname }: PushOpenInput): boolean {
  // `/session/%C3%A9/?x=1` loses its query and closing slash and is then decoded to `/session/é`.
  // The pattern wants a character before the slashes, so the root path `/` stays whole.
  return decodePathPart(routePath(pathname).replace(/(.)\/+$/, '$1')) === href;
}

function phoneShows(sessionId: string, input: PushOpenInput): boolean {
  const { wide, tab, selectedSession } = input;
  // A missing or blank selection becomes an empty string, which is how callers ask for the default
  // persona's home.
  return !wide && isAt('/', input) && tab === 'home' && (selectedSession ?? '').trim() === sessionId;
}
