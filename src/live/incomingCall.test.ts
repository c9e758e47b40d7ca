import { expect, test } from 'vitest';
import {
  frameToEvent,
  type IncomingCall,
  initialIncoming,
  parseIncomingPush,
  reduceIncoming,
  ringEndsAt,
} from './incomingCall';

const SENT_AT = 1_000_000;
const RECORD = { type: 'live-incoming-call', callUuid: 'a', sentAt: SENT_AT };

const callOf = (callUuid: string): IncomingCall => ({
  callUuid,
  callerName: 'Ada',
  contactId: 'ada',
  machineId: null,
  reportId: null,
  reason: null,
  sentAt: SENT_AT,
});
const ring = (callUuid: string, now = SENT_AT) => ({ type: 'ring', call: callOf(callUuid), now }) as const;

test('a record of a call is read field by field', () => {
  expect(parseIncomingPush({ ...RECORD, callerName: 7, machineId: '', reason: 'Beans' })).toEqual({
    callUuid: 'a',
    callerName: '',
    contactId: 'secretary',
    machineId: null,
    reportId: null,
    reason: 'Beans',
    sentAt: SENT_AT,
  });
  expect(parseIncomingPush({ ...RECORD, sentAt: 'noon' }, 5)?.sentAt).toBe(5);
  for (const data of [null, 'call', {}, { ...RECORD, type: 'reply' }, { ...RECORD, callUuid: '' }]) {
    expect(parseIncomingPush(data)).toBeNull();
  }
});

test.each([
  [{ action: 'ring', call: RECORD }, 'ring'],
  [{ action: 'ring' }, undefined],
  [{ action: 'ring', call: { callUuid: 'a' } }, undefined],
  [{ action: 'answered', callUuid: 'a' }, 'answer'],
  [{ action: 'declined', callUuid: 'a' }, 'decline'],
  [{ action: 'missed', callUuid: 'a' }, 'timeout'],
  [{ action: 'busy', callUuid: 'a' }, undefined],
])('the frame %j means: %s', (frame, type) => {
  expect(frameToEvent(frame, SENT_AT)?.type).toBe(type);
});

test('one call rings at a time, and none that is over', () => {
  const ringing = reduceIncoming(initialIncoming, ring('a', ringEndsAt(callOf('a')) - 1));
  expect(ringing.ringing?.callUuid).toBe('a');
  expect(reduceIncoming(initialIncoming, ring('a', ringEndsAt(callOf('a'))))).toBe(initialIncoming);
  expect(reduceIncoming(ringing, ring('b'))).toBe(ringing);

  const declined = reduceIncoming(ringing, { type: 'decline', callUuid: 'a' });
  expect(declined).toEqual({ ringing: null, handled: ['a'] });
  expect(reduceIncoming(declined, ring('a'))).toBe(declined);
  expect(reduceIncoming(declined, ring('b')).ringing?.callUuid).toBe('b');
});

test('a call that was answered elsewhere before it rang here stays silent, until fifty others came after it', () => {
  const answer = (state: typeof initialIncoming, callUuid: string) =>
    reduceIncoming(state, { type: 'answer', callUuid });
  let state = answer(initialIncoming, 'a');
  for (let other = 1; other < 50; other++) state = answer(state, `${other}`);
  expect(reduceIncoming(state, ring('a'))).toBe(state);
  expect(reduceIncoming(answer(state, 'last'), ring('a')).ringing?.callUuid).toBe('a');
});
