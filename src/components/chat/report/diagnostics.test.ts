// @vitest-environment happy-dom
import { act } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { DEFAULT_DIAGNOSTICS_OPTIONS } from '@/sync/ops/diagnostics';
import { drawHook } from '@/utils/drawHook.fixture';
import { bundleSummary, diagnosticsFraction, diagnosticsStageLabel } from './diagnosticsText';
import { useDiagnosticsRun } from './useDiagnosticsRun';

const { machineRPC, alert, useDaemonSupports } = vi.hoisted(() => ({
  machineRPC: vi.fn(),
  alert: vi.fn(),
  useDaemonSupports: vi.fn(() => true),
}));
vi.mock('@/sync/apiSocket', () => ({ apiSocket: { machineRPC } }));
vi.mock('@/sync/store/machineHooks', () => ({ useDaemonSupports }));
vi.mock('@/modal', () => ({ Modal: { alert } }));

beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  vi.useRealTimers();
  vi.resetAllMocks();
});

const REQUEST = { ...DEFAULT_DIAGNOSTICS_OPTIONS, sessionId: 's', errorMessage: 'Broken' };
const BUNDLE = { path: '/bundle', sizeBytes: 1536, entries: 3, truncated: [] };

function openDialog() {
  const waiting: ((answer: unknown) => void)[] = [];
  machineRPC.mockImplementation((_machine, method) =>
    method === 'diagnostics-cancel'
      ? Promise.reject(new Error('gone'))
      : new Promise((done) => waiting.push(done)),
  );
  const { results, unmount } = drawHook(() => useDiagnosticsRun('m'));
  return {
    close: unmount,
    stage: () => results.at(-1)?.stage,
    run: (action: 'save' | 'upload') => act(() => results.at(-1)?.run(action, REQUEST)),
    /** Answers the waiting call, and waits until the next poll is due. */
    async answer(answer: unknown) {
      waiting.shift()?.(answer instanceof Error ? Promise.reject(answer) : answer);
      await act(() => vi.advanceTimersByTimeAsync(500));
    },
    calls: () =>
      machineRPC.mock.calls.map(([, method, { jobId = '' }]) => `${method.split('-')[1]} ${jobId}`.trim()),
  };
}

test('a job is followed to its ticket and then left alone', async () => {
  const { run, answer, stage, close, calls } = openDialog();
  run('upload');
  run('upload');
  await answer({ jobId: 'a' });
  await answer({ stage: 'pack' });
  expect(stage()).toMatchObject({ kind: 'busy', jobId: 'a', progress: { stage: 'pack', filesTotal: 0 } });
  await answer({ stage: 'done', result: { bundle: BUNDLE, upload: { ticket: 'T-1' } } });
  expect(stage()).toEqual({ kind: 'done', result: { bundle: BUNDLE, upload: { ticket: 'T-1' } } });
  close();
  expect(calls()).toEqual(['start', 'progress a', 'progress a']);
});

test.each([
  [{ stage: 'cancelled' }, null],
  [{ stage: 'failed', error: 'Disk full' }, 'Disk full'],
  [{ stage: 'done', result: {} }, 'diagnostics-progress gave an unreadable answer'],
])('a job that ends as %o returns to the form and says: %s', async (progress, words) => {
  const { run, answer, stage } = openDialog();
  run('save');
  await answer({ jobId: 'a' });
  await answer(progress);
  expect(stage()).toEqual({ kind: 'edit' });
  expect(alert.mock.calls).toEqual(words ? [['Could not create the bundle', words]] : []);
});

test('no job is left running: neither after a failed poll, nor when its id comes after the dialog has closed', async () => {
  const { run, answer, close, calls } = openDialog();
  run('save');
  await answer({ jobId: 'a' });
  await answer(new Error('offline'));
  run('save');
  close();
  await answer({ jobId: 'b' });
  expect(calls()).toEqual(['start', 'progress a', 'cancel a', 'start', 'cancel b']);
});

test('closing cancels the running job once, and its late failure is dropped', async () => {
  const { run, answer, close, calls } = openDialog();
  run('save');
  await answer({ jobId: 'a' });
  close();
  await answer(new Error('offline'));
  expect(calls()).toEqual(['start', 'progress a', 'cancel a']);
  expect(alert).not.toHaveBeenCalled();
});

test('an older machine makes the bundle in one call', async () => {
  useDaemonSupports.mockReturnValue(false);
  const { run, answer, stage, calls } = openDialog();
  run('save');
  await answer(BUNDLE);
  expect([calls(), stage()]).toEqual([['export'], { kind: 'done', result: { bundle: BUNDLE } }]);
});

test.each([
  [{ stage: 'collect', filesDone: 5, filesTotal: 20 }, 15, 'Collect logs（5/20）'],
  [{ stage: 'pack' }, 0, 'Pack'],
  [{ stage: 'encrypt' }, 62, 'Encrypt'],
  [{ stage: 'upload', bytesDone: 1_048_576, bytesTotal: 2_097_152 }, 82, 'Upload (1.0/2.0 MB sent)'],
  [{ stage: 'constructor' }, 0, undefined],
])('an upload at %o is %i per cent done: %s', (known, percent, label) => {
  const progress = { filesDone: 0, filesTotal: 0, bytesDone: 0, bytesTotal: 0, ...known };
  expect(Math.round(100 * diagnosticsFraction(progress, true))).toBe(percent);
  expect(diagnosticsStageLabel(progress)).toBe(label);
});

test.each([
  [{ sizeBytes: 1023 }, '1023 B · 3 files · 0 redacted'],
  [{ redaction: { email: 2, key: 1 } }, '1.5 KB · 3 files · 3 redacted'],
  [{ sizeBytes: 1_048_576, truncated: ['log'] }, '1.0 MB · 3 files · 0 redacted · 1 file truncated'],
])('a bundle with %o is summed up as "%s"', (change, summary) => {
  expect(bundleSummary({ ...BUNDLE, ...change })).toBe(summary);
});
