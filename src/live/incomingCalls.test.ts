import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { Modal } from '@/modal/modalManager';
import { reportLiveCallState } from '@/sync/api/apiPush';
import { t } from '@/text';
import { noteTime } from '@/utils/otherClocks';
import { dial, hangup, isInCall } from './activeCall';
import { ACTION_ANSWER, ACTION_DECLINE, ACTION_HANGUP } from './androidCallNotifications';
import { handleAndroidPress, handleResponse } from './incomingCallNotices';
import { answerIncoming, emitLiveCallFrame, getIncoming, ringForPush } from './incomingCalls';

vi.mock('./activeCall', () => ({ dial: vi.fn(), hangup: vi.fn(), isInCall: vi.fn() }));
vi.mock('@/sync/api/apiPush', () => ({ reportLiveCallState: vi.fn(async () => {}) }));

const alert = vi.spyOn(Modal, 'alert').mockImplementation(() => {});
const open = vi.fn();
let calls = 0;

/** Each test has a call of its own: what was handled stays so. */
const announce = (fields = {}) => ({
  type: 'live-incoming-call',
  callUuid: `call-${++calls}`,
  callerName: 'Ada',
  contactId: 'ada/1',
  machineId: 'desk',
  sentAt: Date.now(),
  ...fields,
});
const ringNow = (call = announce()) => {
  emitLiveCallFrame({ action: 'ring', callUuid: call.callUuid, call });
  return call;
};
const ringingId = () => getIncoming().ringing?.callUuid;
const tap = (data: Record<string, unknown>, actionId = 'default') =>
  handleResponse({ notificationId: 'n', actionId, data }, open);

beforeEach(() => {
  vi.useFakeTimers();
  vi.clearAllMocks();
  vi.mocked(isInCall).mockReturnValue(false);
  vi.mocked(dial).mockResolvedValue();
});
afterEach(() => {
  vi.runAllTimers();
  vi.useRealTimers();
});

test.each([
  ['a push that took five seconds', ringForPush, -5000, 40_000],
  ['a push from the future, by a slow clock', ringForPush, 60_000, 45_000],
  ['the socket, by a clock that is a minute fast', ringNow, -60_000, 45_000],
  ['the socket, by a clock that is a little fast', ringNow, -15_000, 45_000],
  ['the socket, by a slow clock', ringNow, 60_000, 45_000],
])('a call that nobody answers is missed once: %s', (_how, ring, sentAfterMs, ringsMs) => {
  const call = announce({ sentAt: Date.now() + sentAfterMs });
  const { callUuid } = call;
  ring(call);
  vi.advanceTimersByTime(ringsMs - 10_000);
  // The push and the frame may arrive in any order.
  ringForPush(call);
  ringNow(call);
  vi.advanceTimersByTime(9999);
  expect(ringingId()).toBe(callUuid);
  vi.advanceTimersByTime(60_000);
  expect(ringingId()).toBeUndefined();
  expect(vi.mocked(reportLiveCallState).mock.calls).toEqual([[callUuid, 'missed']]);
});

test('a push is as old as the server says, whatever the clock of this device shows', () => {
  onTestFinished(() => noteTime('server', Date.now()));
  const serverNow = Date.now() - 60_000;
  noteTime('server', serverNow);
  ringForPush(announce({ sentAt: serverNow - 50_000 }));
  expect(ringingId()).toBeUndefined();
  const fresh = announce({ sentAt: serverNow - 5000 });
  ringForPush(fresh);
  vi.advanceTimersByTime(39_000);
  expect(ringingId()).toBe(fresh.callUuid);
  vi.advanceTimersByTime(2000);
  expect(ringingId()).toBeUndefined();
});

test('a call that another device answers stops ringing, and nothing is reported of it', () => {
  const { callUuid } = ringNow();
  emitLiveCallFrame({ action: 'answered', callUuid });
  vi.runAllTimers();
  expect(ringingId()).toBeUndefined();
  expect(reportLiveCallState).not.toHaveBeenCalled();
});

test('during a call no other one rings, and none can be answered', () => {
  const first = ringNow();
  vi.mocked(isInCall).mockReturnValue(true);
  const { ringing } = getIncoming();
  if (ringing) answerIncoming(ringing);
  expect(ringingId()).toBe(first.callUuid);
  expect(dial).not.toHaveBeenCalled();

  emitLiveCallFrame({ action: 'declined', callUuid: first.callUuid });
  ringNow();
  ringForPush(announce());
  expect(ringingId()).toBeUndefined();
});

test('an answered call is dialled with its report, and a failure is shown', async () => {
  vi.mocked(dial).mockRejectedValue(new Error('No room'));
  tap(announce({ reportId: 'r' }), ACTION_ANSWER);
  expect(vi.mocked(dial).mock.calls).toEqual([
    [
      { id: 'ada/1', name: 'Ada' },
      { machineId: 'desk', answeringIncoming: true, extra: { reportId: 'r' } },
    ],
  ]);
  await vi.waitFor(() => expect(alert).toHaveBeenCalledWith(t('i18nLive.cannotConnect'), 'No room'));
});

test('a tap opens the caller once, however often the system reports it', () => {
  const call = announce();
  tap(call);
  expect(ringingId()).toBe(call.callUuid);
  tap(call);
  expect(open.mock.calls).toEqual([['/calls/ada%2F1']]);

  const old = announce({ sentAt: Date.now() - 50_000 });
  emitLiveCallFrame({ action: 'missed', callUuid: call.callUuid });
  tap(old);
  expect([open.mock.calls.length, ringingId()]).toEqual([2, undefined]);
  expect(reportLiveCallState).not.toHaveBeenCalled();

  // The call rings, though by this device's clock it has expired.
  const ahead = ringNow(announce({ sentAt: Date.now() - 60_000 }));
  tap(ahead, ACTION_ANSWER);
  expect(dial).toHaveBeenCalledOnce();

  vi.clearAllMocks();
  const declined = announce();
  tap(declined, ACTION_DECLINE);
  expect(open).not.toHaveBeenCalled();
  expect(reportLiveCallState).toHaveBeenCalledWith(declined.callUuid, 'declined');
});

test('a press on a call notification acts on the call that rings now, or on the running one', () => {
  const { callUuid } = ringNow();
  handleAndroidPress(ACTION_DECLINE, { callUuid: 'earlier' });
  handleAndroidPress('default', { callUuid });
  expect(ringingId()).toBe(callUuid);
  handleAndroidPress(ACTION_DECLINE, { callUuid });
  expect(ringingId()).toBeUndefined();
  handleAndroidPress(ACTION_ANSWER, { callUuid });
  expect(dial).not.toHaveBeenCalled();
  handleAndroidPress(ACTION_HANGUP, {});
  expect(hangup).toHaveBeenCalledOnce();
});
