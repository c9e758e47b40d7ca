/*
 * Changes a session's sandbox and permission mode against mocked calls to the session and its
 * machine, and reads from the store what the user would see. The tests decide whether a call
 * succeeds, is refused or loses its answer, and in which order answers come. Choices under way are
 * kept outside the store, so resetting it doesn't clear them: a test has to let its calls settle
 * before it ends.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { manualCalls } from '@/loading/manualCalls.fixture';
import { isUnansweredChange, refusalError, UnansweredChange } from '@/utils/rpcError';
import { apiSocket } from '../apiSocket';
import { announceMachineReturns } from '../machines/machineReturns';
import { storage } from '../store/storage';
import { sessionRow } from '../store/testRecords.fixture';
import { sessionSetSandboxPolicy } from './interactions';
import { sessionApplyPermissionModeChange } from './runtimeControls';

const askMachine = vi.spyOn(apiSocket, 'machineRPC');
const askSession = vi.spyOn(apiSocket, 'sessionRPC');
/**
 * Unlike a refusal, this leaves open whether the agent has taken the change, so the old value
 * can't simply be restored.
 */
const lost = new UnansweredChange('operation has timed out');
const STRICT = 'workspace_write';
const LOOSE = 'unrestricted';

const shown = () => storage.getState().sessions.get('a');
const report = (sandboxPolicy: string) =>
  askMachine.mockResolvedValue({ success: true, session: sessionRow({ sandboxPolicy }) });

beforeEach(() => {
  vi.useFakeTimers();
  storage.setState(storage.getInitialState(), true);
  // With the machine out of reach, the value can't be read back after a lost answer, unless a test
  // calls `report`.
  askMachine.mockReset().mockRejectedValue(new Error('offline'));
  askSession.mockReset();
});
afterEach(() => void vi.useRealTimers());

test.each([
  { from: STRICT, to: LOOSE, answer: null, shownAfter: LOOSE },
  { from: LOOSE, to: STRICT, answer: null, shownAfter: STRICT },
  { from: STRICT, to: LOOSE, answer: refusalError('no'), shownAfter: STRICT },
  { from: LOOSE, to: STRICT, answer: refusalError('no'), shownAfter: LOOSE },
  { from: STRICT, to: LOOSE, answer: lost, shownAfter: LOOSE },
  { from: LOOSE, to: STRICT, answer: lost, shownAfter: LOOSE },
])(
  'the sandbox never looks stricter than it may be: $from to $to, answered with $answer',
  async ({ from, to, answer, shownAfter }) => {
    storage.getState().applySessions([sessionRow({ sandboxPolicy: from })]);
    askSession.mockImplementation(async () => {
      // While the request is under way both directions show the loose value: loosening shows it
      // early, tightening keeps it until the agent confirms.
      expect(shown()?.sandboxPolicy).toBe(LOOSE);
      if (answer) throw answer;
    });
    // The error is caught at once and becomes the result, so the rejection has a handler while the
    // timers run.
    const change = sessionSetSandboxPolicy('a', to).catch((error: unknown) => error);
    await vi.runAllTimersAsync();
    expect(await change).toBe(answer ?? undefined);
    expect(shown()?.sandboxPolicy).toBe(shownAfter);
  },
);

test('what the machine says after a lost answer wins, be it only after its return', async () => {
  storage.getState().applySessions([sessionRow({ sandboxPolicy: STRICT })]);
  askSession.mockRejectedValue(lost);
  const loosen = async () => {
    const change = sessionSetSandboxPolicy('a', LOOSE).catch(isUnansweredChange);
    await vi.runAllTimersAsync();
    return change;
  };
  expect(await loosen()).toBe(true);
  expect(shown()?.sandboxPolicy).toBe(LOOSE);
  // The first attempt to read the value failed, so the loose one stays until the machine's return
  // triggers another reading.
  report(STRICT);
  announceMachineReturns(new Set(['m']), ['a']);
  await vi.runAllTimersAsync();
  expect(shown()?.sandboxPolicy).toBe(STRICT);

  // Now the machine answers the first reading, so no return is announced. With the earlier report
  // still in place, the strict value would come back.
  report(LOOSE);
  expect(await loosen()).toBe(true);
  expect(shown()?.sandboxPolicy).toBe(LOOSE);
});

test('an agent that may have been freed of all questions is shown as such', async () => {
  storage.getState().applySessions([sessionRow({ permissionMode: 'default' })]);
  askSession.mockRejectedValue(lost);
  // The order matters, as the second pass starts from what the first one left. A lost "plan" keeps
  // the looser "default"; a lost "bypassPermissions" is looser than that and gets shown.
  for (const [mode, expected] of [
    ['plan', 'default'],
    ['bypassPermissions', 'bypassPermissions'],
  ] as const) {
    const change = sessionApplyPermissionModeChange('a', mode, { outcome: 'applied', reason: null });
    await vi.runAllTimersAsync();
    expect(await change).toMatchObject({ outcome: 'failed' });
    expect(shown()?.permissionMode).toBe(expected);
  }
});

test.each([
  ['granted', { success: true }],
  ['refused', refusalError('no')],
])('full permission is taken back before it is %s', async (_, late) => {
  storage.getState().applySessions([sessionRow({ permissionMode: 'default' })]);
  const choose = (mode: string) =>
    sessionApplyPermissionModeChange('a', mode, { outcome: 'applied', reason: null });
  const { call, calls, answer, fail } = manualCalls<Parameters<typeof apiSocket.sessionRPC>, unknown>();
  askSession.mockImplementation(call);
  const mistaken = choose('bypassPermissions');
  // Lets the first choice go out as call 0 before the second is made. It stays unanswered, so the
  // second one counts it as earlier and will be repeated.
  await vi.runAllTimersAsync();
  expect(shown()?.permissionMode).toBe('bypassPermissions');
  const meant = choose('default');
  await answer(1, { success: true });
  expect(await meant).toMatchObject({ outcome: 'applied' });
  expect(shown()?.permissionMode).toBe('default');

  // The agent may have received it last.
  await (late instanceof Error ? fail(0, late) : answer(0, late));
  // A choice that has been replaced reports no failure, so even the refused one ends as applied.
  expect(await mistaken).toMatchObject({ outcome: 'applied' });
  // Call 2 repeats "default" once call 0 has settled. If call 0 was granted, the screen has gone
  // back to "bypassPermissions" in the meantime, and only this answer restores "default".
  await answer(2, { success: true });
  expect(calls.map(({ args }) => args[2]?.mode)).toEqual(['bypassPermissions', 'default', 'default']);
  expect(shown()?.permissionMode).toBe('default');
});

test('a choice wins over the repetition of the one before, whatever is answered first', async () => {
  storage.getState().applySessions([sessionRow({ permissionMode: 'default' })]);
  const choose = (mode: string) =>
    sessionApplyPermissionModeChange('a', mode, { outcome: 'applied', reason: null });
  const { call, calls, answer } = manualCalls<Parameters<typeof apiSocket.sessionRPC>, unknown>();
  askSession.mockImplementation(call);
  // Two overlapping choices are needed to provoke a repetition: once calls 0 and 1 are answered,
  // "default" is sent again as call 2.
  const earlier = [choose('acceptEdits'), choose('default')];
  await answer(0, { success: true });
  await answer(1, { success: true });
  await Promise.all(earlier);
  // Made while call 2 is still open, so this choice goes out as call 3 and has to be repeated in
  // its turn.
  const last = choose('bypassPermissions');
  await answer(3, { success: true });
  await last;
  // The late answer belongs to a choice that is no longer the last. "default" is stricter than
  // what is shown, so the screen keeps "bypassPermissions", and call 4 sends that once more.
  await answer(2, { success: true });
  await answer(4, { success: true });
  expect(calls.map(({ args }) => args[2]?.mode).slice(2)).toEqual([
    'default',
    'bypassPermissions',
    'bypassPermissions',
  ]);
  expect(shown()?.permissionMode).toBe('bypassPermissions');
});
