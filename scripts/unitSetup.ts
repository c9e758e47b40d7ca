import { afterAll, beforeEach, vi } from 'vitest';
import type { StateCreator, StoreApi } from 'zustand';
import type { KeyValueStore } from '@/platform/keyValueStore';

/**
 * What the stores of the app hold when a test begins, so that tests can run in any order: the same as before the first
 * test of the file. Stores that were created later begin with their initial state.
 */
const atStart = vi.hoisted(() => ({
  states: new Map<StoreApi<unknown>, unknown>(),
  records: new Map<KeyValueStore, Map<string, string | number>>(),
}));

vi.mock('zustand', async (load) => {
  const zustand = await load<typeof import('zustand')>();
  return { ...zustand, create: noting(zustand.create), createStore: noting(zustand.createStore) };
});
vi.mock('zustand/vanilla', async (load) => {
  const { createStore } = await load<typeof import('zustand/vanilla')>();
  return { createStore: noting(createStore) };
});
// `vi.resetModules` doesn't load a replaced module again: tests that need new stores by it call `vi.unmock`.
vi.mock('@/platform/keyValueStore', async (load) => {
  const platform = await load<typeof import('@/platform/keyValueStore')>();
  const openKeyValueStore: typeof platform.openKeyValueStore = (...args) => {
    const store = platform.openKeyValueStore(...args);
    if (!atStart.records.has(store)) atStart.records.set(store, new Map());
    return store;
  };
  return { ...platform, openKeyValueStore, defaultKeyValueStore: openKeyValueStore('default') };
});

/** Notes the initial state of each store that the function creates. */
function noting<Create extends (...args: never[]) => unknown>(create: Create): Create {
  return new Proxy(create, {
    apply(_create, self, [initialize]: [StateCreator<unknown>?]) {
      // `create<State>()` returns the function that takes the initializer.
      if (!initialize) return noting(create);
      const initializeAndNote: StateCreator<unknown> = (set, get, store) => {
        const state = initialize(set, get, store);
        atStart.states.set(store, state);
        return state;
      };
      return Reflect.apply(create, self, [initializeAndNote]);
    },
  });
}

let isFirst = true;
beforeEach(() => {
  if (isFirst) noteStores();
  else restoreStores();
  isFirst = false;
});

function noteStores(): void {
  for (const store of atStart.states.keys()) atStart.states.set(store, store.getState());
  for (const [store, records] of atStart.records) {
    for (const key of store.getAllKeys())
      records.set(key, store.getString(key) ?? store.getNumber(key) ?? '');
  }
}

function restoreStores(): void {
  for (const [store, records] of atStart.records) {
    store.clearAll();
    for (const [key, value] of records) store.set(key, value);
  }
  for (const [store, state] of atStart.states) store.setState(state, true);
}

const timers = new Set<NodeJS.Timeout>();
if (typeof window !== 'undefined') {
  globalThis.setTimeout = new Proxy(setTimeout, {
    apply(start, self, args) {
      const timer: NodeJS.Timeout = Reflect.apply(start, self, args);
      timers.add(timer);
      return timer;
    },
  });
}

afterAll(async () => {
  // A view may still be loading a module when its test ends. If the worker were closed then, the import would reject,
  // and the error would fail a run in which every test passed.
  await vi.dynamicImportSettled();
  // So would a timer that needs the window, which is gone after the last test. A browser's timers end with it.
  for (const timer of timers) clearTimeout(timer);
});
