// @vitest-environment happy-dom
import { act } from 'react';
import { expect, test, vi } from 'vitest';
import { Modal } from '@/modal/modalManager';
import { drawHook } from '@/utils/drawHook.fixture';
import { PelluError } from '@/utils/pelluError';
import { UnansweredChange } from '@/utils/rpcError';
import { usePelluAction } from './usePelluAction';

test.each([
  [new PelluError('Try tomorrow', true), 'Try tomorrow'],
  [new Error('HTTP 500'), 'Unknown error'],
  [new UnansweredChange('Failed to fetch'), expect.stringContaining('may have gone through')],
])('%s is shown as "%s", and two quick presses start one run', async (failure, words) => {
  const alert = vi.spyOn(Modal, 'alert').mockReturnValue();
  const action = vi.fn(() => Promise.reject(failure));
  const hook = drawHook(() => usePelluAction(action));
  const [, run] = hook.now();
  await act(async () => {
    run();
    run();
  });
  expect(action).toHaveBeenCalledOnce();
  expect(alert.mock.lastCall).toEqual(['Error', words, [{ text: 'OK', style: 'cancel' }]]);
  expect(hook.results.map(([busy]) => busy)).toContain(true);
  expect(hook.now()[0]).toBe(false);
});
