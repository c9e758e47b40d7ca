/*
 * Changes the model and permission mode of a session and compares the returned outcome with what
 * the store then holds. Requests go to the session first; if no agent answers there, the machine
 * is asked to switch or reconnect it. Both routes are spies with scripted answers, and the clock
 * is faked because repeated model choices are told apart by time.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { apiSocket } from '../apiSocket';
import { storage } from '../store/storage';
import { sessionRow } from '../store/testRecords.fixture';
import {
  REPEATED_MODEL_CHANGE_MS,
  type RuntimeControlCapability,
  sessionApplyPermissionModeChange,
  sessionApplyRuntimeModelChange,
} from './runtimeControls';

const askMachine = vi.spyOn(apiSocket, 'machineRPC');
const askSession = vi.spyOn(apiSocket, 'sessionRPC');
const APPLIED: RuntimeControlCapability = { outcome: 'applied', reason: null };

const storedSession = () => storage.getState().sessions.get('a');
const choose = (modelId: string, effort = 'default', machineId: string | null = null) =>
  sessionApplyRuntimeModelChange('a', machineId, modelId, effort, APPLIED);

/**
 * Lives outside the hook so that it grows from test to test: the first starts at one interval, the
 * second at two.
 */
let startedAt = 0;

beforeEach(() => {
  // No test's choice counts as a second tap on that of the one before.
  startedAt += REPEATED_MODEL_CHANGE_MS;
  vi.useFakeTimers({ now: startedAt });
  askMachine.mockReset();
  // An answer with success and no outcome counts as applied.
  askSession.mockReset().mockResolvedValue({ success: true });
  storage.getState().applySessions([sessionRow()]);
  storage.getState().updateSessionMetadata('a', { modelId: 'old' });
  storage.getState().updateSessionPermissionMode('a', 'default');
});
afterEach(() => {
  vi.useRealTimers();
});

test('a second tap sends nothing, another effort does, and so does a second try after a failure', async () => {
  await choose('new');
  await choose('new');
  // The effort 'default' is left out of the request.
  expect(askSession.mock.calls).toEqual([['a', 'set-model', { modelId: 'new' }]]);
  await choose('new', 'high');
  expect(askSession.mock.lastCall?.[2]).toEqual({ modelId: 'new', reasoningEffort: 'high' });
  // The clock stands still between the calls, so the choices above fall at the same instant. A
  // full interval later the same model and effort are sent again, as the third call.
  vi.setSystemTime(Date.now() + REPEATED_MODEL_CHANGE_MS);
  await choose('new', 'high');
  expect(askSession).toHaveBeenCalledTimes(3);

  // A failed choice must neither change the stored model nor be remembered as a tap; otherwise the
  // retry at the same instant would be swallowed.
  askSession.mockRejectedValueOnce(new Error('Server unavailable'));
  expect(await choose('newer')).toEqual({ outcome: 'failed', message: 'Server unavailable' });
  expect(storedSession()?.metadata?.modelId).toBe('new');
  expect(await choose('newer')).toMatchObject({ outcome: 'applied' });
  expect(storedSession()?.metadata?.modelId).toBe('newer');
});

// The agent's own reason wins over the general text. Only 'restart_required' stores the new model,
// since the agent has saved it although it doesn't run yet; the other two leave 'old'.
test.each([
  ['unsupported', 'This vendor has one model', 'This vendor has one model', 'old'],
  ['failed', null, 'This session cannot change its model at runtime.', 'old'],
  ['restart_required', null, 'Saved the new model, but this session must restart before it applies.', 'new'],
])('the outcome that the agent tells is shown: %s', async (outcome, reason, text, modelId) => {
  askSession.mockResolvedValueOnce({ success: true, outcome, reason });
  expect(await choose('new')).toEqual({ outcome, message: text });
  expect(storedSession()?.metadata?.modelId).toBe(modelId);
});

test('a session without a live agent comes back on the new model', async () => {
  askSession.mockRejectedValueOnce(new Error('No handler registered'));
  askMachine
    .mockResolvedValueOnce({ success: false, error: 'Session not found' })
    .mockResolvedValueOnce({ status: 'reconnected' });
  expect(await choose('new', 'high', 'm')).toMatchObject({ outcome: 'applied' });
  // The switch carries the effort, while the reconnect that follows 'Session not found' names only
  // the model.
  expect(askMachine.mock.calls.map(([, method, params]) => [method, params])).toEqual([
    ['switch-session-model', { sessionId: 'a', modelId: 'new', reasoningEffort: 'high' }],
    ['reconnect-session', { sessionId: 'a', modelId: 'new' }],
  ]);

  // Another model is chosen here because the clock has not moved, and repeating the last choice
  // would count as a second tap. A refusal for a different reason is shown in the machine's words.
  askSession.mockRejectedValueOnce(new Error('No handler registered'));
  askMachine.mockResolvedValueOnce({ success: false, error: 'No such model' });
  expect(await choose('other', 'high', 'm')).toEqual({ outcome: 'failed', message: 'No such model' });
});

test('a permission mode reaches the session that goes on in place of a sleeping one', async () => {
  // The replacement has to be in the store beforehand, so that its mode can be read back at the
  // end.
  storage.getState().applySessions([sessionRow({ id: 'b' })]);
  askSession.mockRejectedValueOnce(new Error('RPC method not available'));
  askMachine.mockResolvedValueOnce({ status: 'session_replaced', newSessionId: 'b' });
  expect(await sessionApplyPermissionModeChange('a', 'plan', APPLIED)).toEqual({
    outcome: 'applied',
    message: 'Updated the session permission mode.',
  });
  // The mode is sent again to the new id, and only `b` records it; the replaced session keeps
  // 'default'.
  expect(askSession.mock.calls.map(([id]) => id)).toEqual(['a', 'b']);
  expect(storage.getState().sessions.get('b')?.permissionMode).toBe('plan');
  expect(storedSession()?.permissionMode).toBe('default');

  // Here the session does answer, with a refusal, so its error is the result.
  askSession.mockResolvedValueOnce({ success: false, error: 'Not in this project' });
  expect(await sessionApplyPermissionModeChange('a', 'plan', APPLIED)).toEqual({
    outcome: 'failed',
    message: 'Not in this project',
  });
});

test('a control that cannot be changed now is not tried', async () => {
  // The capability is judged before anything is sent: its outcome is returned as it is, with its
  // reason or, for null, the general text.
  const restart: RuntimeControlCapability = { outcome: 'restart_required', reason: 'Start anew' };
  const fixed: RuntimeControlCapability = { outcome: 'unsupported', reason: null };
  expect(await sessionApplyPermissionModeChange('a', 'plan', restart)).toEqual({
    outcome: 'restart_required',
    message: 'Start anew',
  });
  // Nothing was sent, so nothing may pass for saved.
  expect(await sessionApplyPermissionModeChange('a', 'plan', { ...restart, reason: null })).toEqual({
    outcome: 'restart_required',
    message: 'This session cannot change its permission mode at runtime.',
  });
  expect(await sessionApplyRuntimeModelChange('a', 'm', 'new', 'default', fixed)).toEqual({
    outcome: 'unsupported',
    message: 'This session cannot change its model at runtime.',
  });
  // Holds for all three attempts above, including the model change that was given a machine to
  // fall back on.
  expect(askSession).not.toHaveBeenCalled();
});
