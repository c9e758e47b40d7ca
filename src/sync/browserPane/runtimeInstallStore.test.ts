/*
 * Drives the install store through one run, from showing it through progress and failure to hiding
 * it.
 */
import { expect, test } from 'vitest';
import { useCefRuntimeInstallStore as store } from './runtimeInstallStore';

test('the progress stays within its bounds and is kept after a failure, until it is hidden', () => {
  const { show, setProgress, setError, hide } = store.getState();
  show();
  // 150.4 is capped at 100, -3 is raised to 0 and 42.6 is rounded to 43, which the failure then
  // leaves untouched.
  const shown = [150.4, -3, 42.6].map((progress) => {
    setProgress({ progress });
    return store.getState().progress;
  });
  expect(shown).toEqual([100, 0, 43]);
  setError('disk full');
  expect(store.getState()).toMatchObject({
    phase: 'error',
    progress: 43,
    message: 'browser-install-failed',
    error: 'disk full',
  });
  hide();
  expect(store.getState()).toMatchObject({ visible: false, phase: 'idle', progress: 0, error: null });
});
