/*
 * Runs the opening, closing, parking and presenting of panes against a simulated desktop host, and
 * checks both the commands it receives and the state that is left in the store and in nativePane.
 * Each test starts with a new host and a forgotten native pane, with conversation "a" on screen.
 * Time is simulated, so waits for a browser and delayed closes pass only when a test advances the
 * clock. Taking the recorded commands also clears them, so each check covers what came since the
 * last one.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { desktopHost } from './desktopHost.fixture';
import {
  closeNativeCefBrowserPane,
  parkNativeCefBrowserPane,
  scheduleNativeCefBrowserPaneClose,
} from './nativePaneClose';
import { paneWidthRatio } from './nativePaneOpen';
import { currentCefPaneLayoutSeq, nextCefPaneLayoutSeq } from './paneGeometry';
import { openPanes, startPaneHost } from './paneHost.fixture';
import { forgetNativePane, nativePane } from './paneLifecycle';
import { markCefBrowserPaneNativeClosed, markCefBrowserPaneNativeOpened } from './paneNotices';
import { closePane, openPane, presentCefBrowserPaneSession } from './paneOpening';
import { useCefBrowserPaneStore } from './paneStore';
import { handleCefBrowserPaneTabsSync } from './paneSync';
import { isPaneUserOpened } from './paneUserOpened';

// Vitest moves this call above the imports, so the factory has to import the fixture itself and
// can't use the binding from the top.
vi.mock('@/platform/desktopHost', async () => (await import('./desktopHost.fixture')).desktopHostModule);

let host: ReturnType<typeof startPaneHost>;

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal('window', { innerWidth: 1280 });
  host = startPaneHost();
  // nativePane belongs to its module and outlives a test, so an owner left by the previous one
  // would change which commands are sent.
  forgetNativePane();
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test('a pane is made for the conversation on screen, which keeps it until another one takes it over', async () => {
  await openPane('a', 'https://news.example');
  expect(host.take()).toEqual(['create', 'attach_session', 'send_input', 'set_session_pane_open']);
  expect([openPanes(), nativePane.owner, isPaneUserOpened('a')]).toEqual([['a'], 'a', true]);

  // The page that it shows is not loaded again.
  await openPane('a', 'https://a.example');
  expect(desktopHost.take().filter(([, params]) => JSON.stringify(params).includes('navigate'))).toEqual([]);

  // Changing the conversation leaves the pane of "a" recorded as open. Only the native pane
  // changes hands, which is why "b" needs an attach but no second create.
  useCefBrowserPaneStore.getState().applyActiveSessionProjection('b');
  await openPane('b');
  expect(host.take()).toEqual(['attach_session', 'set_session_pane_open']);
  expect([openPanes(), nativePane.owner]).toEqual([['b', 'a'], 'b']);

  await closePane('b');
  // The host's report is what clears nativePane.owner, since closePane itself changes just the
  // conversation's state.
  markCefBrowserPaneNativeClosed('b');
  expect([openPanes(), nativePane.owner, isPaneUserOpened('b')]).toEqual([['a'], null, false]);
});

test('a browser that does not run is started at once, and what its host reports meanwhile does not close the pane', async () => {
  host.running.clear();
  const answer = desktopHost.answer;
  // Filled while the host is still answering ensure_session. A check after the opening alone would
  // miss a pane that closed and opened again in between.
  const seen: string[][] = [];
  desktopHost.answer = (command, params) => {
    const reply = answer(command, params);
    if (command.endsWith('ensure_session')) {
      handleCefBrowserPaneTabsSync({ sessionId: 'a', tabs: [], paneOpen: false, presentationRevision: 1 });
      seen.push(openPanes());
    }
    return reply;
  };
  await openPane('a');
  // Reads of the host's state are left out, because only the order of the starting steps matters:
  // the first attach finds no browser, so one is ensured and attached to.
  const steps = host.take().filter((command) => command !== 'world_state');
  expect(steps.slice(0, 4)).toEqual(['create', 'attach_session', 'ensure_session', 'attach_session']);
  expect([seen, openPanes()]).toEqual([[['a']], ['a']]);
});

test.each([
  ['a browser that never comes', { attachable: false, reason: 'No browser target' }, 5000],
  ['a socket that can never be there', new Error('path must be shorter than SUN_LEN'), 0],
])('%s closes the pane again, and a link opens outside', async (_what, answer, afterMs) => {
  host.refuse.set('attach_session', answer);
  const opening = openPane('a', 'https://news.example');
  // Stops just before the limit: for 5000 the clock is at 4800 and the pane still waits, and 400
  // more passes the limit. For 0 nothing is advanced, and the pane must have given up already.
  await vi.advanceTimersByTimeAsync(Math.max(0, afterMs - 200));
  expect(nativePane.isOpen).toBe(afterMs > 0);
  await vi.advanceTimersByTimeAsync(400);
  await opening;
  // The link follows the close because openPane turns to the outside browser only after showPane
  // has failed and marked the pane closed.
  expect(host.take().slice(-2)).toEqual(['close', 'open_url']);
  expect([openPanes(), nativePane.isOpen]).toEqual([[], false]);
});

test('a pane whose browser was starting does not show beside the next conversation', async () => {
  host.refuse.set('attach_session', { attachable: false, reason: 'No browser target' });
  const opening = openPane('a', 'https://news.example');
  await vi.advanceTimersByTimeAsync(1000);
  useCefBrowserPaneStore.getState().applyActiveSessionProjection('b');
  await vi.advanceTimersByTimeAsync(150);
  await opening;
  expect(openPanes()).not.toContain('b');
  // The user has gone on, so the end of this opening must neither close the native pane nor open
  // the link outside.
  expect(host.take().filter((command) => ['close', 'open_url'].includes(command))).toEqual([]);
  // The pane of "a" is still wanted: its browser runs and the host has it recorded as open, ready
  // for the user's return.
  expect([host.running.has('a'), host.open.has('a')]).toEqual([true, true]);
});

test('of a pane that is opened, closed and opened again the last change counts', async () => {
  const answer = desktopHost.answer;
  let isFirst = true;
  desktopHost.answer = async (command, params) => {
    const isSlow = isFirst && command.endsWith('create');
    if (isSlow) isFirst = false;
    if (isSlow) await new Promise((resolve) => setTimeout(resolve, 1000));
    return answer(command, params);
  };
  const work = [openPane('a')];
  await vi.advanceTimersByTimeAsync(100);
  // Both calls run up to their first wait before the clock moves. closePane then waits for the
  // slow opening, and when it goes on finds "a" marked as opened by the user again, so it doesn't
  // write a close.
  work.push(closePane('a'), openPane('a'));
  await vi.advanceTimersByTimeAsync(2000);
  await Promise.all(work);
  expect([openPanes(), host.open.has('a')]).toEqual([['a'], true]);
});

test('a pane that is closed while its browser starts stays closed', async () => {
  host.refuse.set('attach_session', { attachable: false, reason: 'No browser target' });
  const opening = openPane('a', 'https://news.example');
  await vi.advanceTimersByTimeAsync(1000);
  const closing = closePane('a');
  expect(openPanes()).toEqual([]);
  await vi.advanceTimersByTimeAsync(150);
  await Promise.all([opening, closing]);
  const commands = host.take();
  // The close is written last because closePane waits for the opening to end; written earlier, it
  // could be overtaken by the opening.
  expect([openPanes(), host.open.has('a'), commands.at(-1)]).toEqual([[], false, 'set_session_pane_open']);
  expect(commands).not.toContain('open_url');
});

test('a background conversation only records that its pane is wanted', async () => {
  await openPane('b');
  // Sorted because neither request is awaited by openPane, and their order is of no concern here.
  expect(host.take().sort()).toEqual(['ensure_session', 'set_session_pane_open']);
  expect([openPanes(), nativePane.isOpen]).toEqual([['b'], false]);
});

test('a pane that the host refuses to make stays closed', async () => {
  host.refuse.set('create', new Error('no runtime'));
  await expect(openPane('a')).rejects.toThrow('no runtime');
  // A plugin's page can't be shown by an outside browser, so this failure reaches the caller just
  // as the one without an address does.
  await expect(openPane('a', 'norvo-plugin://clock/main')).rejects.toThrow('no runtime');
  expect(host.take()).not.toContain('open_url');
  expect([openPanes(), nativePane.isOpen]).toEqual([[], false]);
});

test.each([
  ['a refusal', { success: false, presentationRevision: 3 }],
  ['an answer without a revision', {}],
  ['a revision out of range', { success: true, presentationRevision: 2 ** 32 }],
])('%s is no acknowledgement', async (_what, answer) => {
  host.refuse.set('set_session_pane_open', answer);
  // The native pane has opened by then, but the write without a valid revision fails, and the
  // conversation is closed again.
  await expect(openPane('a')).rejects.toThrow('pane open ACK missing canonical presentationRevision');
  expect(openPanes()).toEqual([]);
});

test('a host that cannot park the pane closes it, and its report of that is ignored for a while', async () => {
  await openPane('a');
  host.take();
  host.refuse.set('park', new Error('unknown command'));
  await parkNativeCefBrowserPane();
  expect(host.take()).toEqual(['park', 'close']);
  markCefBrowserPaneNativeClosed('a');
  expect(openPanes()).toEqual(['a']);

  await closeNativeCefBrowserPane();
  // The expectation of a close lapses within these 30 seconds, after which the same report counts
  // as the user's own close.
  vi.advanceTimersByTime(30_000);
  markCefBrowserPaneNativeClosed('a');
  expect(openPanes()).toEqual([]);
});

test('opening the pane cancels a scheduled close', async () => {
  scheduleNativeCefBrowserPaneClose();
  await openPane('a');
  await vi.advanceTimersByTimeAsync(300);
  expect(host.take()).not.toContain('close');

  // Shows that 300 ms is enough for a scheduled close to run; without this half, the check above
  // would prove nothing.
  useCefBrowserPaneStore.getState().setOpen(false);
  scheduleNativeCefBrowserPaneClose();
  await vi.advanceTimersByTimeAsync(300);
  expect(host.take()).toEqual(['close']);
});

test('the host presents only what is open and on screen', async () => {
  await presentCefBrowserPaneSession('b');
  await presentCefBrowserPaneSession('a');
  // "b" is not on screen and causes no command. "a" is read from the host once, and is not shown
  // because the host doesn't have it open.
  expect(host.take()).toEqual(['world_state']);
  host.revision = 1;
  host.open.add('a');
  handleCefBrowserPaneTabsSync({ sessionId: 'a', tabs: [], paneOpen: true, presentationRevision: 1 });
  await presentCefBrowserPaneSession('a');
  expect(nativePane.owner).toBe('a');

  await closePane('a');
  markCefBrowserPaneNativeClosed('a');
  // The pane was closed on purpose, so a late report that it opened must not bring it back.
  markCefBrowserPaneNativeOpened('a');
  expect(openPanes()).toEqual([]);
});

test('a report that comes after a change of conversation does not open the pane of the previous one', async () => {
  await openPane('a');
  useCefBrowserPaneStore.getState().applyActiveSessionProjection('b');
  // The report names "a" while "b" is on screen, so it is dropped before anything changes.
  markCefBrowserPaneNativeOpened('a');
  const { activeSessionId, open } = useCefBrowserPaneStore.getState();
  expect([activeSessionId, open]).toEqual(['b', false]);
});

test('the width ratio and the numbers of layouts', () => {
  // 460 / 1280 is 0.359375 and stays as it is; 1200 / 800 is 1.5 and is held at 0.75; 280 / 4000
  // is 0.07 and is raised to 0.25.
  expect([paneWidthRatio(460, 1280), paneWidthRatio(1200, 800), paneWidthRatio(280, 4000)]).toEqual([
    0.359375, 0.75, 0.25,
  ]);
  const numbers = [nextCefPaneLayoutSeq(), nextCefPaneLayoutSeq(), currentCefPaneLayoutSeq()];
  expect(numbers[1]).toBeGreaterThan(numbers[0] ?? 0);
  expect(numbers[2]).toBe(numbers[1]);
});
