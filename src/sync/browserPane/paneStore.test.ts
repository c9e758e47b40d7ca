/*
 * Starts the pane store on top of a chosen stored record and checks what it restores, shows and
 * writes back. The store reads its record once, while its module loads, so each test needs a fresh
 * module, and the storage must be stubbed before the import. The tests then compare the window's
 * own fields, the entry of each conversation and the stored text.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { stubWindowStorage } from './desktopHost.fixture';

const KEY = 'norvo.cefBrowserPane.v1';

beforeEach(() => vi.resetModules());

async function startWith(record?: unknown) {
  const kept = stubWindowStorage(record === undefined ? {} : { [KEY]: JSON.stringify(record) });
  const { useCefBrowserPaneStore: store, setPaneRemovalStep } = await import('./paneStore');
  const top = () => {
    const { activeSessionId, open, width } = store.getState();
    return [activeSessionId, open, width];
  };
  const pane = (sessionId: string) => {
    const entry = store.getState().bySessionId.get(sessionId);
    return entry && [entry.open, entry.width];
  };
  const stored = () => JSON.parse(kept.get(KEY) ?? 'null');
  // `act` is the state at the start: its methods go on working on the live store, but its fields
  // grow stale, so values are read through the helpers.
  return { store, setPaneRemovalStep, top, pane, stored, act: store.getState() };
}

test('what was open and how wide comes back after a restart, but no pane is on screen yet', async () => {
  const { store, top, pane } = await startWith({
    activeSessionId: 'a',
    bySessionId: {
      a: { open: true, width: 600.4, tabs: [1] },
      b: { open: 'true', width: 5000 },
      c: { open: true, width: 'wide' },
      d: 'not a pane',
      '': { open: true, width: 600 },
    },
  });
  expect(top()).toEqual([null, false, 460]);
  // 600.4 is rounded, 5000 is cut to the maximum of 1920, and an unreadable width becomes 460.
  // Only a real `true` counts as open. The text entry and the empty id are dropped.
  expect([...store.getState().bySessionId.keys()].map(pane)).toEqual([
    [true, 600],
    [false, 1920],
    [true, 460],
  ]);
  expect(store.getState().bySessionId.get('a')?.tabs).toEqual([]);
});

test.each([[undefined], ['{'], [{ bySessionId: null }]])('starts empty from %j', async (record) => {
  const { store } = await startWith(record);
  expect(store.getState().bySessionId.size).toBe(0);
});

test('the window shows the pane of the active conversation, and changes that of others unseen', async () => {
  const { act, top, pane, stored } = await startWith();
  // With no active conversation this sets only the window's width, which a pane created later
  // takes over: `b` starts with 700.
  act.setWidth(700);
  act.setSessionOpen('b', true);
  expect([pane('b'), top()]).toEqual([
    [true, 700],
    [null, false, 700],
  ]);

  act.applyActiveSessionProjection('a');
  act.setOpen(true);
  act.setWidth(10);
  act.setSessionOpen('b', false);
  expect([top(), pane('a'), pane('b')]).toEqual([
    ['a', true, 280],
    [true, 280],
    [false, 700],
  ]);
  expect(stored()).toEqual({
    activeSessionId: 'a',
    bySessionId: { a: { open: true, width: 280 }, b: { open: false, width: 700 } },
  });

  act.applyActiveSessionProjection('b');
  expect(top()).toEqual(['b', false, 700]);
  act.applyActiveSessionProjection(null);
  expect([top(), pane('a')]).toEqual([
    [null, false, 460],
    [true, 280],
  ]);
});

test('a pane that is gone closes; work on it ends in any case', async () => {
  const { act, setPaneRemovalStep, top, pane } = await startWith();
  const released: string[] = [];
  setPaneRemovalStep((sessionId) => released.push(sessionId));
  act.applyActiveSessionProjection('a');
  act.setOpen(true);
  // The removal step runs before the check for an entry, so it is called even for a conversation
  // without a pane.
  act.removeSession('unknown');
  expect(top()).toEqual(['a', true, 460]);
  act.removeSession('a');
  expect([top(), pane('a'), released]).toEqual([['a', false, 460], undefined, ['unknown', 'a']]);
});
