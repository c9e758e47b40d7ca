/*
 * Checks when reading a machine's skills leads to a new request. The light list is kept for a
 * minute and the full one is shared only while its request runs, so the tests count the calls to a
 * stubbed machine. The clock is fake, and the light list is dropped before each test, as it
 * outlives them.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { apiSocket } from '../apiSocket';
import { invalidateSkillListLite, machineListSkills, machineListSkillsLite } from './skills';

const machine = vi.spyOn(apiSocket, 'machineRPC');
const LIST = { skills: [{ id: 'pdf', name: 'PDF', enabled: true }] };

beforeEach(() => {
  machine.mockReset();
  invalidateSkillListLite('m');
  vi.useFakeTimers();
});

afterEach(() => vi.useRealTimers());

test('the light list of a machine is cached for a minute, or until it is invalidated', async () => {
  machine.mockResolvedValue(LIST);
  const callCount = async () => {
    expect(await machineListSkillsLite('m')).toMatchObject(LIST);
    return machine.mock.calls.length;
  };
  expect(await callCount()).toBe(1);
  vi.advanceTimersByTime(59_999);
  expect(await callCount()).toBe(1);
  // The list is now exactly 60,000 ms old, which no longer counts as fresh.
  vi.advanceTimersByTime(1);
  expect(await callCount()).toBe(2);
  invalidateSkillListLite('m');
  expect(await callCount()).toBe(3);
  expect(machine.mock.lastCall?.[3]).toEqual({ omit: ['skills[].instructions'] });
});

test('a failed light list gives its reason to all callers, and the next read asks again', async () => {
  // One rejection serves both callers because they share a request; a second request would have
  // received the list.
  machine.mockRejectedValueOnce(new Error('offline')).mockResolvedValueOnce(LIST);
  const failed = { skills: [], error: 'offline' };
  expect(await Promise.all([machineListSkillsLite('m'), machineListSkillsLite('m')])).toEqual([
    failed,
    failed,
  ]);
  expect(await machineListSkillsLite('m')).toMatchObject(LIST);
});

test('the full list is never cached, but calls at the same time share one request', async () => {
  machine.mockResolvedValue(LIST);
  await Promise.all([machineListSkills('m'), machineListSkills('m')]);
  expect(machine).toHaveBeenCalledTimes(1);
  await machineListSkills('m');
  expect(machine).toHaveBeenCalledTimes(2);
});
