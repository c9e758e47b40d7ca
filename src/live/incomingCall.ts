/** The rules of a call that an agent makes to the user: what announces it, and when it rings. */
import { t } from '@/text';
import { asJsonObject } from '@/utils/json';
import { nowOf } from '@/utils/otherClocks';
import { trimmedField } from '@/utils/trimmedField';

export type IncomingCall = {
  callUuid: string;
  /** May be empty; `shownCaller` then has a name. */
  callerName: string;
  /** The persona that calls. */
  contactId: string;
  /** The machine that serves the call. */
  machineId: string | null;
  /** What the call is about, for the machine. */
  reportId: string | null;
  /** Why the agent calls, for the user. */
  reason: string | null;
  /** By this device's clock never later than now. */
  sentAt: number;
};

export type IncomingState = {
  ringing: IncomingCall | null;
  /** The ids of calls that were answered, declined or missed, the latest last. */
  handled: readonly string[];
};

export type IncomingEvent =
  | { type: 'ring'; call: IncomingCall; now: number }
  | { type: 'answer' | 'decline' | 'timeout'; callUuid: string };

/** What the server sends over the socket about a call, unchecked. */
export type LiveCallFrame = Readonly<Record<string, unknown>>;

/** Names the record of a call, and the category of its push notification. */
export const INCOMING_CALL_CATEGORY = 'live-incoming-call';
/** A call rings no longer than this after it was sent, or after it arrived over the socket. */
const RING_SECONDS = 45;
const HANDLED_MAX = 50;

export const initialIncoming: IncomingState = { ringing: null, handled: [] };

/** Reads the data of a push notification or a frame. Null if it is no call. */
export function parseIncomingPush(data: unknown, now = Date.now()): IncomingCall | null {
  const text = (name: string) => trimmedField(data, name);
  const callUuid = text('callUuid');
  if (text('type') !== INCOMING_CALL_CATEGORY || !callUuid) return null;
  const { sentAt } = asJsonObject(data);
  // The server's clock dates the call.
  const ageMs = typeof sentAt === 'number' && Number.isFinite(sentAt) ? nowOf('server', now) - sentAt : 0;
  return {
    callUuid,
    callerName: text('callerName') ?? '',
    contactId: text('contactId') ?? 'secretary',
    machineId: text('machineId'),
    reportId: text('reportId'),
    reason: text('reason'),
    sentAt: now - Math.max(0, ageMs),
  };
}

/** The name that the screen shows for a caller. */
export function shownCaller(name: string): string {
  return name || t('i18nFinal.incomingSecretary');
}

/** When it stops ringing by itself. */
export const ringEndsAt = ({ sentAt }: IncomingCall): number => sentAt + RING_SECONDS * 1000;

export const isExpired = (call: IncomingCall, now: number): boolean => now >= ringEndsAt(call);

/** One call rings at a time. A call that was handled never rings again, whichever way it is announced. */
export function reduceIncoming(state: IncomingState, event: IncomingEvent): IncomingState {
  const { ringing, handled } = state;
  if (event.type === 'ring') {
    const { call, now } = event;
    const isBusy = ringing !== null && ringing.callUuid !== call.callUuid;
    if (isBusy || handled.includes(call.callUuid) || isExpired(call, now)) return state;
    // A repeated announcement doesn't change how long the call rings.
    return { ringing: ringing ? { ...call, sentAt: ringing.sentAt } : call, handled };
  }
  const { callUuid } = event;
  return {
    ringing: ringing?.callUuid === callUuid ? null : ringing,
    handled: [...handled.filter((id) => id !== callUuid), callUuid].slice(-HANDLED_MAX),
  };
}

/** Null for a frame of an unknown kind. */
export function frameToEvent({ action, callUuid, call }: LiveCallFrame, now: number): IncomingEvent | null {
  if (action === 'ring') {
    const ringing = parseIncomingPush(call, now);
    // A frame arrives at once, so its call is fresh whatever the clocks say. Only a push may have waited.
    return ringing && { type: 'ring', call: { ...ringing, sentAt: now }, now };
  }
  if (typeof callUuid !== 'string') return null;
  switch (action) {
    case 'answered':
      return { type: 'answer', callUuid };
    case 'declined':
      return { type: 'decline', callUuid };
    case 'missed':
      return { type: 'timeout', callUuid };
    default:
      return null;
  }
}

/** Leads to the main conversation of the persona that calls. */
export const incomingCallHref = ({ contactId }: Pick<IncomingCall, 'contactId'>) =>
  `/calls/${encodeURIComponent(contactId)}` as const;
