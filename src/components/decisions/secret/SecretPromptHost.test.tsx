// @vitest-environment happy-dom
import { act } from 'react';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { secretAttentionStore } from '@/attention/secretAttentionStore';
import { refreshSecretPrompts } from '@/attention/secretPromptOperations';
import { secretPromptStore } from '@/attention/secretPromptStore';
import { dismissToast, useCurrentToast } from '@/components/ui/toast/toastPresenter';
import { publishAppEvent } from '@/sync/machines/appEvents';
import {
  connectMachines,
  machineRow,
  ROOT,
  resetStores,
  storeSessions,
  THREADS,
  XENA,
} from '@/sync/personas/personas.fixture';
import { useWobbaStore } from '@/sync/personas/wobbaStore';
import { storage } from '@/sync/store/storage';
import { drawHook } from '@/utils/drawHook.fixture';
import { isSecretCardEvent, SecretPromptHost } from './SecretPromptHost';
import { PENDING_SCOPE, wobbaScope } from './useWobbaInScope';

const place = vi.hoisted(() => ({ path: '/settings', mode: 'wobba', session: '' }));
vi.mock('expo-router', () => ({
  useGlobalSearchParams: () => ({ session: place.session }),
  usePathname: () => place.path,
  useRootNavigationState: () => ({ key: 'root' }),
}));
vi.mock('@/sync/personas/useHomeMode', () => ({ useWobbaHomeMode: () => place.mode }));
vi.mock('@/attention/secretPromptOperations', () => ({ refreshSecretPrompts: vi.fn() }));

const ask = (id: string, sessionId: string, record: object = {}) =>
  act(() =>
    publishAppEvent('norvo:secret-prompt-updated', {
      action: 'created',
      prompt: { id, sessionId, machineId: 'm', label: id, ...record },
    }),
  );

beforeEach(() => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  Object.assign(place, { path: '/settings', mode: 'wobba', session: '' });
  resetStores();
  connectMachines();
  useWobbaStore.setState({ wobbas: [ROOT, XENA], threadsByWobba: THREADS });
  secretPromptStore.setState(secretPromptStore.getInitialState(), true);
  secretAttentionStore.setState({ announced: new Set(), visibleRequests: new Map() });
  vi.mocked(refreshSecretPrompts).mockClear();
  dismissToast();
});

function drawHost() {
  const { now, results, draw } = drawHook(() => {
    SecretPromptHost();
    return useCurrentToast()?.title ?? 'nothing';
  });
  const shown = () => {
    act(() => vi.advanceTimersByTime(500));
    return now();
  };
  return { shown, results, draw };
}

test('each persona gets one notice, one after another, and never a second time', () => {
  const { shown } = drawHost();
  ask('a', 'root-main');
  ask('b', 'xena-main', { wobbaId: 'xena' });
  ask('c', 'xena-task', { wobbaId: 'xena' });
  expect(shown()).toBe('Wobba needs a secret: a');
  act(dismissToast);
  expect(shown()).toBe('Xena needs 2 secrets');
  act(dismissToast);
  expect(shown()).toBe('nothing');

  // What its conversation shows at first is not announced later either.
  act(() => secretPromptStore.getState().claim('root-main'));
  ask('d', 'root-main');
  expect(shown()).toBe('nothing');
  act(() => secretPromptStore.getState().release('root-main'));
  expect(shown()).toBe('nothing');
});

test('a notice goes with its request', () => {
  const { shown } = drawHost();
  ask('a', 'root-main');
  expect(shown()).toContain('a');
  act(() =>
    publishAppEvent('norvo:secret-prompt-updated', { action: 'withdrawn', prompt: { id: 'a', label: 'a' } }),
  );
  expect(shown()).toBe('nothing');
});

test('on the screen of a persona only its own secrets and those of other machines are announced; the others wait for another screen', () => {
  place.path = '/wobba/xena';
  const { shown, draw } = drawHost();
  ask('a', 'root-task');
  expect(shown()).toBe('nothing');
  expect(secretAttentionStore.getState().announced.size).toBe(0);
  // The persona of this id is another one there.
  ask('b', 'far', { machineId: 'other', wobbaId: 'xena' });
  expect(shown()).toBe('A secret is needed: b');
  act(dismissToast);
  place.path = '/settings';
  draw(() => {
    SecretPromptHost();
    return useCurrentToast()?.title ?? 'nothing';
  });
  expect(shown()).toContain('a');
});

test("on a phone's home, those of the conversation that it shows are announced", () => {
  Object.assign(place, { path: '/', session: 'xena-task' });
  const { shown } = drawHost();
  ask('a', 'root-task');
  ask('b', 'xena-main');
  expect(shown()).toContain('b');
});

test.each([
  ['/', 'wobba', 'root', 'root-main,root-task'],
  ['/', 'wobba', null, PENDING_SCOPE],
  [null, 'wobba', 'root', PENDING_SCOPE],
  ['/settings', 'pending', 'root', PENDING_SCOPE],
  ['/settings', 'wobba', 'root', null],
  ['/wobba/xena', 'legacy', 'root', null],
  ['/wobba/xena/thread/xena-task', 'wobba', 'root', 'xena-main,xena-old,xena-main,xena-task'],
  ['/session/xena-old', 'wobba', 'root', 'xena-main,xena-old,xena-main,xena-task'],
  ['/session/root-task', 'wobba', null, 'root-main,root-task'],
] as const)('the scope of %s in the mode %s', (path, mode, rootWobbaId, scope) => {
  expect(wobbaScope(path, mode, { wobbas: [ROOT, XENA], threadsByWobba: THREADS, rootWobbaId })).toBe(scope);
});

test('signs of life and streamed text neither list the prompts again nor draw the host', () => {
  storeSessions(...Array.from({ length: 2000 }, (_, index) => ({ id: `s${index}` })));
  const { results } = drawHost();
  expect(refreshSecretPrompts).toHaveBeenCalledTimes(1);
  const drawings = results.length;
  act(() => {
    for (let beat = 0; beat < 10; beat += 1) {
      vi.advanceTimersByTime(30_000);
      storage.getState().applyMachines([machineRow('m'), machineRow('other')]);
    }
    for (let piece = 0; piece < 1000; piece += 1) {
      storage.getState().applyLiveStream('s1', { kind: 'text-delta', text: 'word ', messageId: 'a' });
    }
  });
  expect(refreshSecretPrompts).toHaveBeenCalledTimes(1);
  expect(results).toHaveLength(drawings);
  act(() => storage.getState().applyLocalSettings({ selectedMachineIdFilter: 'other' }));
  expect(refreshSecretPrompts).toHaveBeenCalledTimes(2);
  expect(secretPromptStore.getState().routing.listTarget).toEqual({ machineId: 'other' });
});

test.each([
  [{ card: { kind: 'secret' } }, true],
  [{ card: { kind: 'handoff', facts: [null, { kind: 'secret' }] } }, true],
  [{ card: { kind: 'question', facts: [{ kind: 'question' }] } }, false],
  [null, false],
])('%j concerns a secret: %s', (event, concerns) => {
  expect(isSecretCardEvent(event)).toBe(concerns);
});
