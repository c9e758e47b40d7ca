import { expect, test, vi } from 'vitest';
import { manualCalls } from '@/loading/manualCalls.fixture';
import { copyTextToClipboard } from '@/utils/copyTextToClipboard';
import { manualClock } from '@/utils/manualClock.fixture';
import { createFrameSession, type FrameInputs, nextFrameHeight } from './frameSession';

vi.mock('@/utils/copyTextToClipboard', () => ({ copyTextToClipboard: vi.fn() }));

const theme = { dark: false, text: '', muted: '', bg: '', panel: '', accent: '', accentOn: '', divider: '' };

function openSession(given: Partial<FrameInputs> = {}) {
  const clock = manualClock();
  const inputs: FrameInputs = {
    mode: 'inline',
    submitSource: { kind: 'widget', widgetId: 'w' },
    theme,
    ...given,
  };
  const session = createFrameSession(inputs, clock);
  const posted: { method?: string; id?: number; params?: unknown; result?: unknown }[] = [];
  session.connect({ post: (text) => posted.push(JSON.parse(text)) });
  session.noteStart();
  const say = (message: object) => session.receive({ __norvoWidget: session.nonce, ...message });
  const propose = async (text: string) => {
    clock.pass(1000);
    session.noteGesture('press');
    await say({ type: 'send', text });
  };
  const state = session.state.getState;
  /** The message that the user sees. */
  const shown = () => {
    const { pending } = state();
    if (!pending) throw new Error('Nothing waits for the user');
    return pending;
  };
  return { session, inputs, clock, posted, say, propose, state, shown };
}

test('an answer that is proposed while another is being sent stays pending', async () => {
  const delivery = manualCalls<[text: string], void>();
  const { session, propose, state, shown } = openSession({ deliver: delivery.call });
  await propose('A');
  const sending = session.send(shown());
  void session.send(shown());
  await propose('B');
  await delivery.answer(0, undefined);
  await sending;
  expect(delivery.calls.map(({ args }) => args)).toEqual([['A']]);
  expect(state()).toMatchObject({ pending: { text: 'B' }, delivering: false });
});

test('only the message that was on screen is sent, and a page can change them once a second', async () => {
  const deliver = vi.fn(async () => {});
  const { session, clock, posted, say, propose, state, shown } = openSession({ deliver });
  const sendMessage = (text: string) =>
    say({ jsonrpc: '2.0', id: 1, method: 'ui/message', params: { text } });
  await propose('Yes');
  const read = shown();
  await sendMessage('No');
  expect(state()).toMatchObject({ pending: read, notice: 'inlineUi.rejected.rate-limited' });
  expect(posted.at(-1)).toHaveProperty('error');

  clock.pass(1000);
  await sendMessage('No');
  await session.send(read);
  await session.copy(read);
  expect(state()).toMatchObject({ pending: { text: 'No' }, notice: null });
  expect(deliver).not.toHaveBeenCalled();
});

test('an answer that could not be sent or copied stays', async () => {
  const deliver = () => Promise.reject(new Error('offline'));
  const { session, propose, state, shown } = openSession({ deliver });
  await propose('A');
  await session.send(shown());
  expect(state()).toMatchObject({ pending: { text: 'A' }, delivering: false, notice: null });
  vi.mocked(copyTextToClipboard).mockResolvedValueOnce('failed');
  await session.copy(shown());
  expect(state()).toMatchObject({ pending: { text: 'A' }, notice: 'inlineUi.copyFailed' });
  vi.mocked(copyTextToClipboard).mockResolvedValueOnce('copied');
  await session.copy(shown());
  expect(state()).toMatchObject({ pending: null, notice: 'inlineUi.copied' });
});

test('a page receives its data when it is ready, and again after it has reloaded itself', async () => {
  const tool = manualCalls<unknown[], string>();
  const { session, posted, say, clock } = openSession({
    allowedTools: ['slow'],
    onCallTool: tool.call,
    dataPaths: { a: '/a' },
    outerDataModel: { a: 1 },
    toolInput: { city: 'Bergen' },
    toolResult: null,
  });
  const initialize = () => say({ jsonrpc: '2.0', method: 'ui/notifications/initialized' });
  const methods = () => posted.splice(0).map(({ method }) => method?.replace('ui/notifications/', ''));
  await initialize();
  await say({ jsonrpc: '2.0', id: 1, method: 'ui/update-model-context' });
  expect(methods()).toEqual(['data-model-update', 'tool-input', 'tool-result', undefined]);

  session.noteGesture('key');
  const call = say({ jsonrpc: '2.0', id: 2, method: 'tools/call', params: { name: 'slow' } });
  posted.splice(0);
  session.noteStart();
  await tool.answer(0, 'for the page before');
  await call;
  clock.pass(1);
  expect(methods()).toEqual([]);
  await initialize();
  expect(methods()).toEqual(['data-model-update', 'tool-input', 'tool-result']);
});

test('no message of a page causes an error', async () => {
  const { session, say, state } = openSession({
    dataPaths: { a: '/a' },
    onDataModelChange: () => {
      throw new Error('no such place');
    },
  });
  const odd = { toString: 1, valueOf: 1 };
  const notify = (name: string, params: object) =>
    say({ jsonrpc: '2.0', method: `ui/notifications/${name}`, params });
  await say({ type: 'resize', height: odd });
  await say({ type: 'error', message: odd });
  await notify('size-changed', { height: odd });
  await notify('data-model-change', { key: 'a', value: 1 });
  await session.receive('[');
  expect(state()).toMatchObject({ height: 240, pending: null, notice: null });
});

test('a page receives every new theme, and an MCP App only a change between light and dark', () => {
  const { session, inputs, posted } = openSession();
  session.update({ ...inputs, theme: { ...theme, text: 'red' } });
  expect(posted.splice(0)).toEqual([{ __norvoStyles: expect.objectContaining({ '--c-text': 'red' }) }]);
  session.update({ ...inputs, theme: { ...theme, dark: true } });
  expect(posted.map(({ params }) => params)).toEqual([undefined, { theme: 'dark' }]);
});

test('a frame shrinks at first, in a new width and while the user works in it, and otherwise only grows', async () => {
  const { session, clock, say, state } = openSession();
  const resize = async (height: number) => {
    await say({ type: 'resize', height });
    return state().height;
  };
  expect([await resize(100), await resize(90), await resize(300), await resize(200)]).toEqual([
    100, 100, 300, 300,
  ]);
  session.noteWidth(320);
  expect([await resize(200), await resize(100)]).toEqual([200, 200]);
  session.noteGesture('key');
  expect(await resize(100)).toBe(100);

  // A second press would meet what lies below the page.
  session.noteGesture('press');
  expect(await resize(300)).toBe(100);
  clock.pass(700);
  session.noteGesture('press');
  clock.pass(700);
  expect(await resize(200)).toBe(100);
  clock.pass(100);
  expect(state().height).toBe(200);
  session.noteGesture('press');
  expect(await resize(100)).toBe(200);
  session.noteGesture('move');
  expect(state().height).toBe(100);
});

test('a height is rounded up and kept within bounds, and shrinks only when it may', () => {
  const heights = [50, 300.2, 5000].map((wanted) => nextFrameHeight(240, wanted, true));
  expect(heights).toEqual([80, 301, 720]);
  expect(nextFrameHeight(240, 100, false)).toBe(240);
});
