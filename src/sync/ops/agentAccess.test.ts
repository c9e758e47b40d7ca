import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { isUnansweredChange, refusalError, UnansweredChange } from '@/utils/rpcError';
import { apiSocket } from '../apiSocket';
import { announceMachineReturns } from '../machines/machineReturns';
import { noteAccountChange } from '../server/captureAccount';
import { storage } from '../store/storage';
import { sessionRow } from '../store/testRecords.fixture';
import { sessionSetSandboxPolicy } from './interactions';
import { sessionApplyPermissionModeChange } from './runtimeControls';

const askMachine = vi.spyOn(apiSocket, 'machineRPC');
const askSession = vi.spyOn(apiSocket, 'sessionRPC');
const lost = new UnansweredChange('operation has timed out');
const STRICT = 'workspace_write';
const LOOSE = 'unrestricted';

const shown = () => storage.getState().sessions.get('a');
const report = (sandboxPolicy: string) =>
  askMachine.mockResolvedValue({ success: true, session: sessionRow({ sandboxPolicy }) });

beforeEach(() => {
  // Forgets the lost answers of other tests.
  noteAccountChange();
  vi.useFakeTimers();
  storage.setState(storage.getInitialState(), true);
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
      expect(shown()?.sandboxPolicy).toBe(LOOSE);
      if (answer) throw answer;
    });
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
  report(STRICT);
  announceMachineReturns(new Set(['m']), ['a']);
  await vi.runAllTimersAsync();
  expect(shown()?.sandboxPolicy).toBe(STRICT);

  report(LOOSE);
  expect(await loosen()).toBeUndefined();
  expect(shown()?.sandboxPolicy).toBe(LOOSE);
});

test('an agent that may have been freed of all questions is shown as such', async () => {
  storage.getState().applySessions([sessionRow({ permissionMode: 'default' })]);
  askSession.mockRejectedValue(lost);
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
