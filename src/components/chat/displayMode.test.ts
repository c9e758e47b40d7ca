// @vitest-environment happy-dom
import { act } from 'react';
import { expect, test } from 'vitest';
import { WobbaSchema } from '@/sync/ops/wobbas';
import { useWobbaStore } from '@/sync/personas/wobbaStore';
import type { Metadata } from '@/sync/session/sessionMetadata';
import { storage } from '@/sync/store/storage';
import { sessionRow } from '@/sync/store/testRecords.fixture';
import { drawHook } from '@/utils/drawHook.fixture';
import { useConversationDisplayMode } from './displayMode';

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

test('the mode follows both stores, and only a change of it renders', () => {
  putSession('child', { parentSessionId: 'main' });
  const { results, unmount } = drawHook(() => useConversationDisplayMode('child'));
  putSession('other');
  putPersona({ mainThreadId: 'main' });
  putPersona({ mainThreadId: 'main', name: 'Renamed' });
  putSession('child', { parentSessionId: 'main', displayMode: 'full' });
  expect(results).toEqual(['full', 'compact', 'full']);
  unmount();
});
