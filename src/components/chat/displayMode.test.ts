// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { putPersona, putSession } from '@/sync/personas/personas.fixture';
import { drawHook } from '@/utils/drawHook.fixture';
import { useConversationDisplayMode } from './displayMode';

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
