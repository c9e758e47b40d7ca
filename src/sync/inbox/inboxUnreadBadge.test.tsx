// @vitest-environment happy-dom
import { act } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { drawHook } from '@/utils/drawHook.fixture';
import { apiSocket } from '../apiSocket';
import { storeSessions } from '../personas/personas.fixture';
import { useInboxUnreadBadge } from './inboxUnreadBadge';

afterEach(() => vi.useRealTimers());

test('badges of one machine share a poll, which ends with the last of them; a failure keeps the count', async () => {
  vi.useFakeTimers();
  storeSessions({ id: 'a', unread: true }, { id: 'b', unread: true }, { id: 'c' });
  const rooms = ['a', 'b', 'b', 'c', 'unknown'].map((sessionId) => ({ source: 'mail', sessionId }));
  const machine = vi.spyOn(apiSocket, 'machineRPC').mockResolvedValue({ success: true, data: rooms });
  const minute = () => act(() => vi.advanceTimersByTimeAsync(60_000));

  const [first, second] = [
    drawHook(() => useInboxUnreadBadge('m')),
    drawHook(() => useInboxUnreadBadge('m')),
  ];
  await act(() => vi.advanceTimersByTimeAsync(0));
  expect([first.now(), second.now(), machine.mock.calls.length]).toEqual([2, 2, 1]);

  machine.mockRejectedValue(new Error('away'));
  first.unmount();
  await minute();
  expect([second.now(), machine.mock.calls.length]).toEqual([2, 2]);
  second.unmount();
  await minute();
  expect(machine).toHaveBeenCalledTimes(2);
});
