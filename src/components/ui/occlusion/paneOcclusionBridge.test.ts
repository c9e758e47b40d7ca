import { afterEach, beforeEach, expect, test, vi } from 'vitest';

type Command = { mode: string; seq: number; answer: (reply: unknown) => void; fail: (error: Error) => void };

const host = vi.hoisted(() => ({
  modes: [] as string[],
  commands: [] as Command[],
  reset: (_payload: unknown) => {},
}));

vi.mock('@/platform/desktopHost', () => ({
  insideDesktopHost: () => true,
  invokeDesktopHost: (name: string, args: { params: Pick<Command, 'mode' | 'seq'> }) => {
    if (name === 'browser_metal_pane_capabilities') {
      return Promise.resolve({ paneOcclusion: { modes: host.modes } });
    }
    if (name !== 'browser_metal_pane_set_occlusion') return Promise.resolve(null);
    return new Promise((answer, fail) => host.commands.push({ ...args.params, answer, fail }));
  },
  subscribeDesktopHost: async (_event: string, handler: typeof host.reset) => {
    host.reset = handler;
    return () => {};
  },
}));

/** Resolves once everything that follows from the last answer has run. */
const settled = () => new Promise(setImmediate);
const sent = () => host.commands.map(({ mode }) => mode).join(' ');
const newest = () => host.commands.at(-1) ?? expect.fail('nothing was sent');

/** Starts the app with its browser pane open. Returns a way to open dialogs in it. */
async function startApp(modes = ['hidden', 'frozen', 'live', 'melted']) {
  host.modes = modes;
  const { layoutWriter, registerOverlay, useWindowLayoutStore } = await import('../layout/windowLayoutStore');
  const { layoutInput } = await import('../layout/layoutInput.fixture');
  const { initPaneOcclusion, startPaneOcclusionBridge } = await import('./paneOcclusionBridge');
  const paneHost = await import('./paneOcclusionHost');
  const resize = (width: number) => layoutWriter.apply(layoutInput({ width, pane: { open: true } }));
  resize(1440);
  initPaneOcclusion();
  await settled();
  const openDialog = () => {
    const remove = registerOverlay('modal');
    const stopBridge = startPaneOcclusionBridge();
    return () => {
      remove();
      stopBridge();
    };
  };
  return { openDialog, resize, paneHost, seq: () => useWindowLayoutStore.getState().seq, layoutWriter };
}

beforeEach(() => {
  host.commands = [];
});
afterEach(() => vi.resetModules());

test('the pane is frozen once for all dialogs, and live again after the last one', async () => {
  const { openDialog, seq } = await startApp();
  const closeFirst = openDialog();
  expect(newest()).toMatchObject({ mode: 'frozen', seq: seq() });
  const closeSecond = openDialog();
  closeFirst();
  expect(sent()).toBe('frozen');
  closeSecond();
  expect(sent()).toBe('frozen live');
});

test.each([
  ['fails', (command: Command) => command.fail(new Error('busy'))],
  ['is refused', (command: Command) => command.answer({ applied: false })],
])(
  'a pane whose "live" %s after the last dialog is made live later, and then left alone',
  async (_how, answer) => {
    const { openDialog, resize } = await startApp();
    const close = openDialog();
    newest().answer(true);
    close();
    answer(newest());
    await settled();
    expect(sent()).toBe('frozen live');
    resize(1500);
    expect(sent()).toBe('frozen live live');
    newest().answer({ applied: true, mode: 'live' });
    await settled();
    resize(1600);
    expect(sent()).toBe('frozen live live');
  },
);

test('a host with a higher sequence number gets the command again with a number above it', async () => {
  const { openDialog, layoutWriter } = await startApp();
  layoutWriter.raiseSeq(29);
  openDialog();
  expect(newest().seq).toBe(30);
  newest().answer({ applied: false, seq: 41 });
  await settled();
  expect(host.commands.map(({ mode, seq }) => `${mode} ${seq}`)).toEqual(['frozen 30', 'frozen 42']);
});

test('a late failure does not undo a newer command of the same mode', async () => {
  const { openDialog } = await startApp();
  openDialog()();
  const close = openDialog();
  const [first, , third] = host.commands;
  third?.answer(true);
  first?.fail(new Error('late'));
  await settled();
  close();
  expect(sent()).toBe('frozen live frozen live');
});

test('after a reset by the host an open dialog freezes the pane again', async () => {
  const { openDialog, paneHost } = await startApp();
  openDialog();
  newest().answer({ applied: true, mode: 'frozen', snapshot: 'picture' });
  await settled();
  expect(paneHost.getPaneOcclusionSnapshot()).toBe('picture');
  host.reset({ seq: 57 });
  expect(paneHost.getPaneOcclusionSnapshot()).toBeNull();
  expect(newest()).toMatchObject({ mode: 'frozen', seq: 57 });
});

test('a snapshot that arrives after the pane is live again is not shown', async () => {
  const { openDialog, paneHost } = await startApp();
  openDialog()();
  const [frozen, live] = host.commands;
  live?.answer({ applied: true, mode: 'live' });
  frozen?.answer({ applied: true, mode: 'frozen', snapshot: 'picture' });
  await settled();
  expect(paneHost.getPaneOcclusionSnapshot()).toBeNull();
});

test.each([
  [['hidden', 'live'], 'live hidden', 'hidden'],
  [['hidden', 'frozen', 'live'], 'live frozen hidden', 'frozen'],
  // This host can't be sent any command, so dialogs must not rely on one.
  [['frozen', 'live'], 'live', ''],
  [['melted'], 'live', ''],
])('a host that lists %o', async (listed, modes, command) => {
  const { openDialog, paneHost } = await startApp(listed);
  openDialog();
  expect([paneHost.paneOcclusionModes().join(' '), sent()]).toEqual([modes, command]);
});
