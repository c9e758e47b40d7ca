// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { drawHook } from '@/utils/drawHook.fixture';
import { useVisibleContinuation } from './continuation';
import { putPersona, putSession } from './personas.fixture';

test("a persona's earlier conversations are stitched on, until one proves to have ended in a fresh start", () => {
  putPersona({ mainThreadId: 'now', continuationChain: ['a', 'b', 'now'] });
  const { results, unmount } = drawHook(() => useVisibleContinuation('now'));
  // This changes neither the earlier ids nor the folded count, so it adds no result. The fresh end
  // of "a" then raises the count from 0 to 1, which moves "a" alone.
  putSession('now');
  putSession('a', { continuedByKind: 'fresh' });
  expect(results).toEqual([
    { folded: [], stitched: ['a', 'b'] },
    { folded: ['a'], stitched: ['b'] },
  ]);
  unmount();
});
