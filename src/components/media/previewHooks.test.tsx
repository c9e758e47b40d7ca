// @vitest-environment happy-dom
import { act } from 'react';
import { expect, it, vi } from 'vitest';
import { drawHook } from '@/utils/drawHook.fixture';
import type { ResolvedImage } from './imageSources';
import { useGalleryCursor } from './useGalleryCursor';
import { usePreviewOriginal } from './usePreviewOriginal';

/** Returns a promise for each call, which the test settles. */
function calls<T>() {
  // The calls are kept in the order they were made, so a test can settle them late or out of
  // order, and can inspect the signal each one received.
  const made: { signal?: AbortSignal; resolve: (value: T) => void; reject: (error: Error) => void }[] = [];
  const call = (signal?: AbortSignal) =>
    new Promise<T>((resolve, reject) => made.push({ signal, resolve, reject }));
  return { made, call };
}

it('loads the original once for all callers, and again after a failure', async () => {
  const { made, call } = calls<string>();
  const { now } = drawHook(() => usePreviewOriginal('thumb', call));
  expect(now()).toMatchObject({ uri: 'thumb', state: 'available' });
  act(() => now().viewOriginal());
  // Saving joins the load that viewing has started. Both depend on the single call in made[0], so
  // its failure reaches the saver as an error and the viewer as a state.
  const saved = now().ensureOriginal();
  await act(async () => made[0]?.reject(new Error('offline')));
  await expect(saved).rejects.toThrow('offline');
  expect([now().state, made.length]).toEqual(['failed', 1]);

  // A failure isn't kept: viewing again makes a second call, made[1].
  act(() => now().viewOriginal());
  await act(async () => made[1]?.resolve('whole'));
  expect(now()).toMatchObject({ uri: 'whole', state: 'loaded' });
  // The loaded address must be reused here. A further call would never be settled, and the test
  // would time out.
  expect(await now().ensureOriginal()).toBe('whole');
});

it('shows the next picture, whatever the result for the previous original', async () => {
  const { made, call } = calls<string>();
  const { draw, now } = drawHook(() => usePreviewOriginal('a', call));
  act(() => now().viewOriginal());
  draw(() => usePreviewOriginal('b', call));
  // The original of a arrives when b is already shown, and must not replace it.
  await act(async () => made[0]?.resolve('whole a'));
  expect(now()).toMatchObject({ uri: 'b', state: 'available' });
});

it('resolves the image and its neighbours, and aborts those that the reader has left behind', async () => {
  const { made, call } = calls<ResolvedImage>();
  const items = [...'abcdef'].map((key) => ({ key, image: {} }));
  // Each request adds one entry to the mock's calls and one to "made", so the same index means the
  // same image in both: 0 is c, and 1 is a.
  const resolve = vi.fn((_item: { key: string }, signal: AbortSignal) => call(signal));
  const { now, unmount } = drawHook(() =>
    useGalleryCursor({ items, initialIndex: 1, initial: { uri: 'B' }, resolve }),
  );
  const requested = () => resolve.mock.calls.map(([{ key }]) => key).join('');
  // Image b came with its address and isn't requested. The next image goes before the previous
  // one.
  expect([now().current?.uri, requested()]).toEqual(['B', 'ca']);

  await act(async () => made[0]?.reject(new Error('gone')));
  act(() => now().go(1));
  // The reader is now at c, whose load has failed. Only d is requested: b is known, c isn't tried
  // again at this step, and a is no longer a neighbour, so its load is aborted.
  expect(now()).toMatchObject({ index: 2, currentFailed: true, prevUri: 'B', canNext: true });
  expect([requested(), made[1]?.signal?.aborted]).toEqual(['cad', true]);
  // This answer comes after the abort. It must not be stored, or a would appear as the previous
  // picture once the reader is back at b.
  await act(async () => made[1]?.resolve({ uri: 'A' }));
  act(() => now().go(-1));
  expect(now().prevUri).toBeUndefined();
  unmount();
  expect(made.at(-1)?.signal?.aborted).toBe(true);
});
