// @vitest-environment happy-dom
import { act } from 'react';
import { expect, test, vi } from 'vitest';
import { drawHook } from '@/utils/drawHook.fixture';
import { useDictationSend } from './useDictationSend';

test.each([
  [true, 1],
  [false, 0],
])(
  'sending first ends the dictation (it ended: %s), and then sends the draft once',
  async (hasEnded, times) => {
    let end = (_hasEnded: boolean) => {};
    const stop = vi.fn(
      () =>
        new Promise<boolean>((resolve) => {
          end = resolve;
        }),
    );
    const [sendEarlier, sendLatest] = [vi.fn(), vi.fn()];
    const hook = drawHook(() => useDictationSend(true, stop, sendEarlier));
    const press = hook.now();
    press();
    press();
    hook.draw(() => useDictationSend(false, stop, sendLatest));
    await act(async () => end(hasEnded));
    expect([stop, sendEarlier, sendLatest].map(({ mock }) => mock.calls.length)).toEqual([1, 0, times]);
  },
);
