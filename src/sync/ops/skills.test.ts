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

test('one light list serves a machine for a minute, or until it is called invalid', async () => {
  machine.mockResolvedValue(LIST);
  const asked = async () => {
    expect(await machineListSkillsLite('m')).toMatchObject(LIST);
    return machine.mock.calls.length;
  };
  expect(await asked()).toBe(1);
  vi.advanceTimersByTime(59_999);
  expect(await asked()).toBe(1);
  vi.advanceTimersByTime(1);
  expect(await asked()).toBe(2);
  invalidateSkillListLite('m');
  expect(await asked()).toBe(3);
  expect(machine.mock.lastCall?.[3]).toEqual({ omit: ['skills[].instructions'] });
});

test('whoever waited for a light list that failed gets the next one, and all of them the same', async () => {
  let fail = (_error: Error) => {};
  const first = new Promise((_resolve, reject) => {
    fail = reject;
  });
  machine.mockReturnValueOnce(first).mockResolvedValueOnce(LIST);
  const [asked, ...waiting] = [1, 2, 3].map(() => machineListSkillsLite('m'));
  fail(new Error('offline'));
  expect(await asked).toEqual({ skills: [], error: 'offline' });
  expect(await Promise.all(waiting)).toMatchObject([LIST, LIST]);
  expect(machine).toHaveBeenCalledTimes(2);
});

test('the full list is asked for each time, but only once at a time', async () => {
  machine.mockResolvedValue(LIST);
  await Promise.all([machineListSkills('m'), machineListSkills('m')]);
  expect(machine).toHaveBeenCalledTimes(1);
  await machineListSkills('m');
  expect(machine).toHaveBeenCalledTimes(2);
});
