// @vitest-environment happy-dom
import { act } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { create } from 'zustand';
import { announceMachineReturns } from '@/sync/machines/machineReturns';
import type { WobbaCapabilityStatus } from '@/sync/personas/homeMode';
import { storage } from '@/sync/store/storage';
import { drawHook } from '@/utils/drawHook.fixture';
import { PAGE_LOAD_TIMEOUT_MS } from '@/utils/loadError';
import { useWobbaHomeOpen } from './useWobbaHomeOpen';

/**
 * The thread's id is derived from the persona's, so an expected seed shows whether both come from
 * the same one.
 */
const persona = (id: string) => ({ id, mainThreadId: `main of ${id}` });
/**
 * A store instead of a variable, so that a change of capability also redraws the hook.
 */
const useMachine = create<{ capability: WobbaCapabilityStatus }>(() => ({ capability: 'supported' }));
/**
 * Holds the calls of `openWobba` in their order. A test settles them by index, in whichever order
 * it needs, and the length tells how many requests were sent.
 */
const opens: { resolve: (wobba: unknown) => void; reject: (error?: unknown) => void }[] = [];

// Vitest moves this call above the imports, so `persona` and `useMachine` may be used only inside
// the functions, which run later.
vi.mock('@/sync/personas/useHomeMode', () => ({
  useWobbaCapability: () => useMachine().capability,
  useWobbaHomeSnapshot: () => ({ wobba: persona('saved') }),
}));
vi.mock('@/sync/personas/wobbaRefresh', () => ({
  refreshWobbas: async () => [],
  openWobba: () => new Promise((resolve, reject) => opens.push({ resolve, reject })),
}));

let home: ReturnType<typeof drawHook<ReturnType<typeof useWobbaHomeOpen>>>;
const shown = () => home.results.at(-1);
/**
 * Without an event, this only lets pending effects and promises settle.
 */
const happen = (event: () => unknown = () => {}) => act(async () => void (await event()));
const setCapability = (capability: WobbaCapabilityStatus) =>
  happen(() => useMachine.setState({ capability }));

async function draw(capability: WobbaCapabilityStatus, wobbaId?: string) {
  useMachine.setState({ capability });
  home = drawHook(() => useWobbaHomeOpen('desk', wobbaId));
  await happen();
}

beforeEach(() => {
  vi.useFakeTimers();
  opens.length = 0;
});
afterEach(() => {
  home.unmount();
  vi.useRealTimers();
});

test('while the machine is offline, the saved persona is shown without a request, and an opened one stays when the machine goes offline', async () => {
  await draw('unknown');
  expect(shown()?.seed).toEqual({ wobbaId: 'saved', mainThreadId: 'main of saved' });
  expect(opens).toHaveLength(0);

  await setCapability('supported');
  await happen(() => opens[0]?.resolve(persona('opened')));
  // The changed capability starts the load again. It returns early because the seed has an id, and
  // the opened persona, kept in state, still goes before the saved one.
  await setCapability('unknown');
  expect(shown()?.seed).toEqual({ wobbaId: 'opened', mainThreadId: 'main of opened' });
});

test('a requested persona is never replaced by another one, and opening it has a time limit', async () => {
  await draw('unknown', 'other');
  // The snapshot holds 'saved', which isn't the requested 'other', so the seed stays empty. With
  // nothing to show, the load sends its request even though the capability is 'unknown', and here
  // it never settles.
  expect(shown()?.seed.wobbaId).toBeNull();
  await happen(() => vi.advanceTimersByTimeAsync(PAGE_LOAD_TIMEOUT_MS));
  expect(shown()?.error).toEqual(new Error('load timed out after 45000ms'));
});

test('a failed open is repeated when the machine returns, and saved history is shown when the machine goes offline', async () => {
  await draw('supported');
  // Rejects without a reason, so the hook must supply an error of its own; otherwise the failure
  // would look like none.
  await happen(() => opens[0]?.reject());
  expect(shown()?.error).toEqual(new Error('wobba-open failed'));
  await happen(() => announceMachineReturns(new Set(['desk']), []));
  expect([shown()?.error, opens.length]).toEqual([null, 2]);

  await happen(() => opens[1]?.reject(new Error('no')));
  await setCapability('unknown');
  expect(shown()).toMatchObject({ error: null, seed: { wobbaId: 'saved' } });
});

test("an open that was aborted by the account's first profile is silently repeated", async () => {
  await draw('supported');
  const { profile, applyProfile } = storage.getState();
  // The id must change after the request has begun and before it fails. The hook compares the two
  // ids, and with equal ones it would report the error instead of trying again.
  applyProfile({ ...profile, id: 'ada' });
  await happen(() => opens[0]?.reject(new Error('Submission identity changed')));
  expect([shown()?.error, opens.length]).toEqual([null, 2]);
});

test("the last machine's late answer is dropped", async () => {
  await draw('supported');
  home.draw(() => useWobbaHomeOpen('laptop', undefined));
  await happen();
  await happen(() => opens[1]?.resolve(persona('of the laptop')));
  // The desk's request, sent first, is answered last. If its result were stored, its `machineId`
  // wouldn't match the laptop, and the seed would fall back to 'saved'.
  await happen(() => opens[0]?.resolve(persona('of the desk')));
  expect(shown()?.seed.wobbaId).toBe('of the laptop');
});
