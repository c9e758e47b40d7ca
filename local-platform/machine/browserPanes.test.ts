/*
 * Drives a conversation's browser pane through 'browser-tab-command' and checks the snapshots that
 * panes() makes from the store. Each test has its own machine with one session, so the first
 * snapshot is that session's pane.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import type { PaneSnapshot } from '../contract';
import { startTestMachine, type TestMachine } from './testMachine';

let machine: TestMachine;
let session: string;

beforeEach(async () => {
  machine = await startTestMachine();
  session = await machine.newSession();
});
afterEach(() => machine.end());

const run = (command: string, params = {}) =>
  machine.onMachine('browser-tab-command', { sessionId: session, command, ...params });
/**
 * Undefined until a command has stored a pane, and again once the session is deleted.
 */
const pane = (): PaneSnapshot | undefined => machine.machine.browser.panes()[0];
const open = (tabId: string) => run('open-tab', { tabId, url: `file:///${tabId}` });
const active = () => pane()?.tabs.find(({ id }) => id === pane()?.activeTabId)?.url;

it('keeps the tabs of a conversation, each with its history', async () => {
  for (const tabId of ['a', 'b', 'c']) await open(tabId);
  await run('switch-tab', { tabId: 'b' });
  // Without a targetId this acts on the active tab, b. Its history becomes [b, next] at position
  // 1, so going forward finds nothing at position 2 and changes nothing.
  await run('navigate', { url: 'file:///next' });
  await run('go-forward', { tabId: 'b' });
  expect(active()).toBe('file:///next');
  await run('go-back', { tabId: 'b' });
  expect(active()).toBe('file:///b');
  await run('close-tab', { tabId: 'b' });
  // b stood at index 1. Once it is removed, c moves to that index and becomes active.
  expect(active()).toBe('file:///c');
  expect(pane()).toMatchObject({ closedTabIds: ['b'], tabs: [{ id: 'a' }, { id: 'c', order: 1 }] });
  await expect(run('switch-tab', { tabId: 'b' })).rejects.toThrow('no tab b');
  await expect(run('show-fireworks')).rejects.toThrow('show-fireworks');
  await machine.onMachine('delete-session', { sessionId: session });
  expect(pane()).toBeUndefined();
});

it('raises the revision only for changes in how the pane is shown', async () => {
  await open('a');
  const revisions = [];
  for (const [command, params] of [
    ['set-pane-open', { open: true }],
    ['set-pane-open', { open: true }],
    ['set-presentation', { mode: 'fullscreen', tabId: 'a' }],
    ['switch-tab', { tabId: 'a' }],
  ] as const) {
    revisions.push((await run(command, params)).presentationRevision);
  }
  // Opening the tab leaves the revision at 0. Repeating a value doesn't raise it, nor does
  // switching tabs.
  expect(revisions).toEqual([1, 1, 2, 2]);
});

it('lets all clients watch the agent browse, and hands the page over to the user afterwards', async () => {
  await machine.send(session, 'browse for seeds');
  await machine.idle(session);
  const drivers = machine.sentEvents
    .filter(({ payload }) => payload.channel === 'browser-pane-command')
    .map(({ payload }) => (payload.data as PaneSnapshot).tabs[0]?.kind);
  // The lengths must match too: one snapshot from browse, one from release.
  expect(drivers).toMatchObject([{ driver: 'agent' }, { driver: 'user' }]);
});
