// @vitest-environment happy-dom
import { act } from 'react';
import { expect, test } from 'vitest';
import { WobbaSchema } from '@/sync/ops/wobbas';
import type { Metadata } from '@/sync/session/sessionMetadata';
import { storage } from '@/sync/store/storage';
import { sessionRow } from '@/sync/store/testRecords.fixture';
import { drawHook } from '@/utils/drawHook.fixture';
import { useVisibleContinuation } from './continuation';
import { useWobbaStore } from './wobbaStore';

let version = 0;
function putSession(id: string, metadata: Partial<Metadata> = {}) {
  version += 1;
  const row = sessionRow({
    id,
    metadata: { path: '/work', host: 'desk', ...metadata },
    metadataVersion: version,
  });
  act(() => storage.getState().applySessions([row]));
}
const putPersona = (persona: object) =>
  act(() => useWobbaStore.getState().setWobbas([WobbaSchema.parse({ id: 'w', ...persona })]));

test("a persona's earlier conversations are stitched on, until one proves to have ended in a fresh start", () => {
  putPersona({ mainThreadId: 'now', continuationChain: ['a', 'b', 'now'] });
  const { results, unmount } = drawHook(() => useVisibleContinuation('now'));
  putSession('now');
  putSession('a', { continuedByKind: 'fresh' });
  expect(results).toEqual([
    { folded: [], stitched: ['a', 'b'] },
    { folded: ['a'], stitched: ['b'] },
  ]);
  unmount();
});
