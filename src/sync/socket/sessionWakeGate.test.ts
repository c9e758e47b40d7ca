import { expect, test, vi } from 'vitest';
import { SessionWakeGate } from './sessionWakeGate';

test('a session is woken once at a time, and not again right after', async () => {
  let now = 0;
  const gate = new SessionWakeGate(() => now);
  const wake = vi.fn(async () => {});
  await Promise.all([gate.wake('a', wake), gate.wake('a', wake), gate.wake('b', wake)]);
  expect(wake).toHaveBeenCalledTimes(2);
  now = 4999;
  await gate.wake('a', wake);
  expect(wake).toHaveBeenCalledTimes(2);
  now = 5000;
  await gate.wake('a', wake);
  expect(wake).toHaveBeenCalledTimes(3);
  gate.clear();
  await gate.wake('a', wake);
  expect(wake).toHaveBeenCalledTimes(4);
});

test('a wake that failed is tried again', async () => {
  const gate = new SessionWakeGate(() => 0);
  const fail = () => {
    throw new Error('asleep');
  };
  await expect(gate.wake('a', fail)).rejects.toThrow('asleep');
  const wake = vi.fn(async () => {});
  await gate.wake('a', wake);
  expect(wake).toHaveBeenCalledOnce();
});
