import { beforeEach, expect, test, vi } from 'vitest';
import { UnansweredChange } from '@/utils/rpcError';
import { apiSocket } from '../apiSocket';
import { UNTITLED_CHAT_SENTINEL } from '../session/untitledChat';
import { storage } from '../store/storage';
import { sessionRow } from '../store/testRecords.fixture';
import {
  machineReactToMessage,
  machineSetSessionName,
  machineSetSessionPinned,
  machineSetSessionRead,
  machineSetSessionSortKey,
} from './sessionEdits';

const call = vi.spyOn(apiSocket, 'machineRPC');
const { applyDaemonInfo, applySessions, deleteSession, updateSessionMetadata } = storage.getState();

const storedSession = () => storage.getState().sessions.get('a');
const metadata = {
  path: '/work',
  host: 'desk',
  machineId: 'm',
  name: UNTITLED_CHAT_SENTINEL,
  pinned: true,
  manualSortKey: 1,
  manualSortAt: 2,
};

beforeEach(() => {
  call.mockReset().mockResolvedValue({ success: true });
  deleteSession('a');
  applySessions([sessionRow({ metadata, unread: true, lastReplyTurnId: 't1' })]);
  applyDaemonInfo('m', { version: '1', capabilities: ['session-unread'] });
});

const EDITS = [
  ['name', () => machineSetSessionName('a', ' Beds '), { name: 'Beds' }],
  // Another device had pinned the session while this one still offered to.
  ['pin', () => machineSetSessionPinned('a', true), { pinned: true }],
  ['unpin', () => machineSetSessionPinned('a', false), { pinned: false }],
  ['order', () => machineSetSessionSortKey('a', 7), { manualSortKey: 7 }],
] as const;

test.each(EDITS)(
  '%s: a new value shows at once, and what it replaced is back when the machine refuses',
  async (_, edit, shown) => {
    expect(await edit()).toBe(true);
    expect(storedSession()?.metadata).toMatchObject(shown);

    for (const refuse of [async () => ({ success: false }), () => Promise.reject(new Error('offline'))]) {
      updateSessionMetadata('a', metadata);
      call.mockImplementationOnce(() => {
        expect(storedSession()?.metadata).toMatchObject(shown);
        updateSessionMetadata('a', { description: 'came meanwhile' });
        return refuse();
      });
      expect(await edit()).toBe(false);
      expect(storedSession()?.metadata).toEqual({ ...metadata, description: 'came meanwhile' });
    }
  },
);

test('an edit whose answer is lost fails as such, with the old value on screen', async () => {
  const lost = new UnansweredChange('operation has timed out');
  call.mockRejectedValueOnce(lost);
  await expect(machineSetSessionName('a', 'Beds')).rejects.toBe(lost);
  expect(storedSession()?.metadata?.name).toBe(metadata.name);
});

test('of quick edits, the last one counts', async () => {
  const pins = [true, false, true];
  call.mockResolvedValue({ success: true });
  await Promise.all(pins.map((pinned) => machineSetSessionPinned('a', pinned)));
  expect(call.mock.calls.map(([, , params]) => params)).toMatchObject(pins.map((pinned) => ({ pinned })));
});

test('an edit without a machine or without a text changes nothing', async () => {
  expect(await machineSetSessionName('a', '  ')).toBe(false);
  expect(await machineSetSessionPinned('unknown', true)).toBe(false);
  expect(await machineSetSessionSortKey('unknown', 1, 'm')).toBe(false);
  expect(await machineReactToMessage('a', 'r1', '👍')).toBe(false);
  expect(call).not.toHaveBeenCalled();

  expect(await machineSetSessionPinned('unknown', true, 'other')).toBe(true);
  expect(call.mock.lastCall?.slice(0, 3)).toEqual([
    'other',
    'set-session-pinned',
    { sessionId: 'unknown', pinned: true },
  ]);
});

test("the machine's answer decides whether a session is read", async () => {
  call.mockResolvedValueOnce({ success: true, unread: true, lastReplyTurnId: 't2' });
  expect(await machineSetSessionRead('a', true, 't1')).toBe(true);
  expect(call.mock.lastCall?.[2]).toEqual({ sessionId: 'a', read: true, seenTurnId: 't1' });
  expect(storedSession()).toMatchObject({ unread: true, lastReplyTurnId: 't2' });

  expect(await machineSetSessionRead('a', true)).toBe(true);
  expect(storedSession()).toMatchObject({ unread: false, lastReplyTurnId: 't2' });
  call.mockRejectedValueOnce(new Error('offline'));
  expect(await machineSetSessionRead('a', false, 't1')).toBe(false);
  expect(Object.keys(call.mock.lastCall?.[2] ?? {})).toEqual(['sessionId', 'read']);
  expect(storedSession()).toMatchObject({ unread: false });

  applyDaemonInfo('m', { version: '1', capabilities: [] });
  expect(await machineSetSessionRead('a', false)).toBe(false);
  expect(call).toHaveBeenCalledTimes(3);
});
