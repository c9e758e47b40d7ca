/** The app's one incoming call: it rings, and is answered, declined or missed. */
import { Modal } from '@/modal/modalManager';
import { dismissAllNotifications } from '@/platform/notifications';
import { reportLiveCallState } from '@/sync/api/apiPush';
import { t } from '@/text';
import { failureText } from '@/utils/errorText';
import { createListeners } from '@/utils/listeners';
import { frontendLog } from '@/utils/tauri';
import { dial, isInCall } from './activeCall';
import {
  frameToEvent,
  type IncomingCall,
  type IncomingEvent,
  type IncomingState,
  initialIncoming,
  type LiveCallFrame,
  parseIncomingPush,
  reduceIncoming,
  ringEndsAt,
} from './incomingCall';

const listeners = createListeners('incoming call');
let state = initialIncoming;
let ringTimer: ReturnType<typeof setTimeout> | undefined;

export const subscribeIncoming = listeners.subscribe;
export const getIncoming = (): IncomingState => state;

export function dispatchIncoming(event: IncomingEvent): IncomingState {
  const next = reduceIncoming(state, event);
  if (next === state) return state;
  state = next;
  limitRinging(next.ringing);
  listeners.emit();
  return state;
}

/** Handles what the server sends over the socket. During a call no other one rings. */
export function emitLiveCallFrame(frame: LiveCallFrame): void {
  if (frame.action === 'ring' && isInCall()) return;
  const event = frameToEvent(frame, Date.now());
  if (event) dispatchIncoming(event);
}

/** A push notification that arrives while the app is in front. */
export function ringForPush(data: unknown): void {
  const call = parseIncomingPush(data);
  if (call && !isInCall()) dispatchIncoming({ type: 'ring', call, now: Date.now() });
}

export function answerIncoming(call: IncomingCall): void {
  const { callUuid, contactId, callerName, machineId, reportId } = call;
  if (isInCall()) {
    frontendLog(`[live-dial] entry=answer-incoming ignored: already in a call (${callUuid})`, 'info');
    return;
  }
  settle(call, 'answer', 'answered');
  const extra = reportId ? { extra: { reportId } } : {};
  dial({ id: contactId, name: callerName }, { machineId, answeringIncoming: true, ...extra }).catch(
    (error: unknown) => Modal.alert(t('i18nLive.cannotConnect'), failureText(error)),
  );
}

export function declineIncoming(call: IncomingCall): void {
  settle(call, 'decline', 'declined');
}

function settle(
  { callUuid }: IncomingCall,
  type: 'answer' | 'decline',
  outcome: 'answered' | 'declined',
): void {
  dispatchIncoming({ type, callUuid });
  void reportLiveCallState(callUuid, outcome);
  // A notification that stays can still be swiped away.
  dismissAllNotifications().catch(() => {});
}

function limitRinging(call: IncomingCall | null): void {
  clearTimeout(ringTimer);
  if (!call) return;
  const { callUuid } = call;
  ringTimer = setTimeout(
    () => {
      dispatchIncoming({ type: 'timeout', callUuid });
      void reportLiveCallState(callUuid, 'missed');
    },
    Math.max(0, ringEndsAt(call) - Date.now()),
  );
}
