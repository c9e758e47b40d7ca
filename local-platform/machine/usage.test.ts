/*
 * Checks usage totals through a test machine: the made-up past, one counted turn, and a restart on
 * the same store.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { startTestMachine, type TestMachine } from './testMachine';

type Usage = { totalCalls: number; totalInput: number; byDay: { date: string }[]; bySession: unknown[] };

let machine: TestMachine;
beforeEach(async () => {
  machine = await startTestMachine();
});
afterEach(() => machine.end());

/**
 * The default is evaluated at each call, so it finds the machine that beforeEach has just started.
 */
const usage = (period: string, of = machine) => of.onMachine<Usage>('get-local-usage', { period });

test('the log has a year of usage, and grows with each turn of the agent', async () => {
  const [week, month] = [await usage('7days'), await usage('30days')];
  expect(month.totalInput).toBeGreaterThan(week.totalInput);
  expect(month.byDay.length).toBeGreaterThan(200);
  // The made-up past ends the day before the machine was new, so today has no calls. The days
  // listed don't depend on the period.
  expect(await usage('today')).toMatchObject({ totalCalls: 0, byDay: week.byDay });

  const sessionId = await machine.newSession();
  await machine.send(sessionId, 'hello');
  await machine.idle(sessionId);
  expect(await usage('today')).toMatchObject({ totalCalls: 1, bySession: [{ sessionId }] });

  // The kept start date yields the same past again, so only the one new call is added.
  const restarted = await startTestMachine({ store: machine.store });
  expect(await usage('7days', restarted)).toMatchObject({ totalCalls: week.totalCalls + 1 });
  await restarted.end();
});
