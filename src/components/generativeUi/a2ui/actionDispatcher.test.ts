import { expect, onTestFinished, test, vi } from 'vitest';
import { manualCalls } from '@/loading/manualCalls.fixture';
import { createA2uiSurfaceStore } from './a2uiSurfaceStore';
import { type A2uiDispatcherHooks, type Consent, createActionDispatcher } from './actionDispatcher';
import { noteTyped } from './typedData';

function surface(hooks: Partial<A2uiDispatcherHooks> = {}) {
  const store = createA2uiSurfaceStore();
  const dataModel = { nights: 2, stops: [{ city: 'Bergen' }, { city: 'Oslo' }], weather: 'old' };
  store.applyMessage({
    version: '1.0',
    createSurface: { surfaceId: 'trip', sendDataModel: true, dataModel },
  });
  const { dispatch } = createActionDispatcher({ store, ...hooks });
  return {
    store,
    press: (action: object, options = {}) =>
      dispatch('trip', 'button', action, { userActivated: true, ...options }),
    call: (name: string, args: object, options = {}) =>
      dispatch(
        'trip',
        'button',
        { functionCall: { '@call': name, args } },
        { userActivated: true, ...options },
      ),
    data: () => store.getSurface('trip')?.dataModel,
    status: () => store.getSurface('trip')?.lastRpcMeta,
  };
}

test.each([
  ['without words or data', { name: 'book' }, '提交操作 book'],
  ['with blank words', { name: 'book', userMessage: '  ', context: {} }, '提交操作 book'],
  [
    'with data',
    {
      name: 'book',
      userMessage: 'Book it',
      context: { nights: { '@path': '/nights' }, none: { '@path': '/no' } },
    },
    'Book it\n\n```norvo-submit\n' +
      '{"v":1,"action":"book","data":{"nights":2},"source":{"kind":"widget","widgetId":"trip"}}\n```',
  ],
])('an event %s becomes a message', async (_, event, text) => {
  const onSendUserMessage = vi.fn();
  const { press, data } = surface({ onSendUserMessage });
  const message = await press({ event });
  expect(onSendUserMessage).toHaveBeenCalledExactlyOnceWith(text, message);
  expect(message).toMatchObject({
    action: {
      name: 'book',
      surfaceId: 'trip',
      sourceComponentId: 'button',
      context: { __dataModel: data() },
    },
  });
});

test('only secure addresses are opened, and only after a press', async () => {
  const onOpenUrl = vi.fn();
  const { call } = surface({ onOpenUrl });
  expect(await call('openUrl', { url: 'http://example.com' })).toBe(true);
  expect(await call('openUrl', { url: ' HTTPS://example.com ' })).toBe(true);
  await expect(call('openUrl', { url: 'https://example.com' }, { userActivated: false })).rejects.toThrow(
    'INVALID_FUNCTION_CALL: "openUrl" requires user activation',
  );
  expect(onOpenUrl).toHaveBeenCalledExactlyOnceWith('HTTPS://example.com');
});

test('an action can change data at one path, by names within an item, or at a list of paths', async () => {
  const { call, data } = surface();
  const item = { scopePath: '/stops/1', itemIndex: 1 };
  await call('updateDataModel', { path: '/nights', value: 3 }, item);
  await call('updateDataModel', { updates: { city: 'Voss', order: { '@call': '@index' } } }, item);
  await call('updateDataModel', { updates: [{ path: '/weather', value: null }, { value: 1 }, 5] }, item);
  expect(data()).toEqual({ nights: 3, stops: [{ city: 'Bergen' }, { city: 'Voss', order: 1 }] });
});

test('of two calls for the same path, the one that was started last counts', async () => {
  const tool = manualCalls<[string, object], unknown>();
  const callMcpTool = (name: string, args: object, { onStart }: Consent) => {
    onStart();
    return tool.call(name, args);
  };
  const { call, data, status } = surface({ callMcpTool });
  const ask = (day: string) =>
    call('callMcpTool', { name: 'weather', arguments: { day }, targetDataPath: '/weather' });
  const [first, second] = [ask('today'), ask('tomorrow')];
  expect(tool.calls.map(({ args }) => args)).toEqual([
    ['weather', { day: 'today' }],
    ['weather', { day: 'tomorrow' }],
  ]);
  await tool.answer(0, 'rain');
  expect(await first).toBe('rain');
  expect([data()?.weather, status()]).toEqual(['old', undefined]);
  await tool.answer(1, 'sun');
  await second;
  expect([data()?.weather, status()]).toEqual([
    'sun',
    { fnName: 'weather', latencyMs: expect.any(Number), at: expect.any(Number) },
  ]);
});

test('a call begins when the user agrees: one that they refuse replaces no other, and thinking takes no time', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const tool = manualCalls<[string, object, Consent], unknown>();
  const { call, data, status } = surface({ callMcpTool: tool.call });
  const ask = () => void call('callMcpTool', { name: 'weather', targetDataPath: '/weather' });
  ask();
  vi.advanceTimersByTime(5000);
  tool.calls[0]?.args[2].onStart();
  vi.advanceTimersByTime(20);
  ask();
  await tool.answer(0, 'rain');
  expect([data()?.weather, status()?.latencyMs]).toEqual(['rain', 20]);
});

test('a call that contains what was typed into a hidden field says so', async () => {
  const callMcpTool = vi.fn(async () => '');
  const { call, store } = surface({ callMcpTool });
  noteTyped(store, 'trip', { field: 'password', text: 'open sesame' });
  store.setAtPointer('trip', '/weather', 'open sesame');
  for (const path of ['/nights', '/weather']) {
    await call('callMcpTool', { name: 'weather', arguments: { about: { '@path': path } } });
  }
  const consent = { onStart: expect.any(Function) };
  expect(callMcpTool.mock.calls).toEqual([
    ['weather', { about: 2 }, { ...consent, holdsSecret: false }],
    ['weather', { about: 'open sesame' }, { ...consent, holdsSecret: true }],
  ]);
});

test("the surface shows a tool's failure, while a plugin's failure is only returned to the caller", async () => {
  const fail = async () => {
    throw new Error('No route');
  };
  const { call, data, status } = surface({ callMcpTool: fail, callPluginRpc: fail });
  await expect(call('callPluginRpc', { pluginId: 'maps', method: 'find' })).rejects.toThrow('No route');
  expect(status()).toBeUndefined();
  await expect(call('callMcpTool', { name: 'weather', targetDataPath: '/weather' })).rejects.toThrow(
    'No route',
  );
  expect(status()).toMatchObject({ fnName: 'weather', error: 'No route' });
  expect(data()?.weather).toBe('old');
});
