// @vitest-environment happy-dom
import { act } from 'react';
import { beforeEach, expect, test, vi } from 'vitest';
import { useMachineSwitchGoesHome } from '@/components/shell/sidebar/useMachineSwitchGoesHome';
import { configureMobileCacheScope } from '@/sync/cache/cacheScope';
import { saveWobbaHomeSnapshot } from '@/sync/cache/wobbaHomeSnapshot';
import {
  connectMachines,
  ROOT,
  resetStores,
  storeSessions,
  THREADS,
  XENA,
} from '@/sync/personas/personas.fixture';
import { useWobbaStore } from '@/sync/personas/wobbaStore';
import { storage } from '@/sync/store/storage';
import { setSessionTailVisibleHandler } from '@/sync/transcript/jumps/tailRestore';
import { currentRoute, setCurrentRoute } from '@/utils/currentRoute';
import { drawHook } from '@/utils/drawHook.fixture';
import { consumeOpenThreadHandoff } from './openThreadHandoff';
import { notingRouter } from './router.fixture';
import { selectMachineOfConversation } from './selectMachineOfConversation';
import { openConversation } from './useOpenConversation';
import { useWobbaTabStore } from './wobbaTabStore';

let router = notingRouter();

vi.mock('expo-router', () => ({
  get router() {
    return router;
  },
  usePathname: () => currentRoute(),
  useGlobalSearchParams: () => ({}),
}));
vi.mock('@/hooks/useDeviceClass', () => ({ isSplitShellNow: () => true }));

beforeEach(() => {
  router = notingRouter();
  resetStores();
  connectMachines();
  useWobbaStore.setState({ wobbas: [ROOT, XENA], threadsByWobba: THREADS });
});

test('a conversation replaces the previous one and opens at its latest messages, and the stack does not grow', () => {
  const restored: string[] = [];
  setSessionTailVisibleHandler((id) => restored.push(id));
  useWobbaTabStore.getState().setTab('ideas');
  setCurrentRoute('/');
  openConversation(' ');
  expect(useWobbaTabStore.getState().tab).toBe('ideas');

  openConversation('xena-alias');
  const { openThread } = useWobbaStore.getState();
  expect(openThread).toEqual({ wobbaId: 'xena', threadId: 'xena-task' });
  expect(useWobbaTabStore.getState().tab).toBe('home');
  expect([consumeOpenThreadHandoff(openThread), consumeOpenThreadHandoff(openThread)]).toEqual([true, false]);

  setCurrentRoute('/wobba/xena');
  openConversation('far', { machineId: 'other' });
  expect(useWobbaStore.getState().openThread).toBeNull();
  setCurrentRoute('/session/far?machineId=other');
  openConversation('root-task');
  expect(consumeOpenThreadHandoff(useWobbaStore.getState().openThread, Date.now() + 5_001)).toBe(false);

  expect(router.calls).toEqual([
    'push /wobba/xena',
    'dismissAll',
    'push /session/far?machineId=other',
    'dismissAll',
  ]);
  expect(restored).toEqual(['xena-task', 'far', 'root-task']);
});

test('a conversation opens on its own machine if its caller names none', () => {
  storeSessions({ id: 'far', metadata: { path: '/', host: 'laptop', machineId: 'other' } });
  setCurrentRoute('/');
  openConversation('far');
  expect(router.calls).toEqual(['push /session/far?machineId=other']);
});

test('a saved persona opens before its machine has answered', () => {
  configureMobileCacheScope('https://server.example', 'ann');
  saveWobbaHomeSnapshot('m', ROOT);
  resetStores();
  connectMachines();
  setCurrentRoute('/settings');
  openConversation(ROOT.id);
  expect(router.calls).toEqual(['push /']);
});

test('a switch of machines closes the old pages, unless it was made to show a conversation', () => {
  const choose = (id: string) =>
    act(() => storage.getState().applyLocalSettings({ selectedMachineIdFilter: id }));
  const HOME = 'dismissTo {"pathname":"/","params":{"session":""}}';
  setCurrentRoute('/session/chat');
  const { unmount } = drawHook(useMachineSwitchGoesHome);

  act(() => selectMachineOfConversation('unknown'));
  act(() => selectMachineOfConversation('other'));
  expect(useWobbaStore.getState().machineId).toBe('other');
  expect(router.calls).toEqual([]);

  choose('m');
  choose('other');
  expect(router.calls).toEqual([HOME, HOME]);
  setCurrentRoute('/settings');
  choose('m');
  expect(router.calls).toHaveLength(2);
  unmount();
});
