import { expect, test, vi } from 'vitest';
import { createMcpAppsHostBridge, type McpAppsHostOptions } from './mcpAppsHostBridge';

const NONCE = 'n'.repeat(32);
const theme = { dark: false, text: '', muted: '', bg: '', panel: '', accent: '', accentOn: '', divider: '' };

function openBridge(options: Partial<McpAppsHostOptions> = {}) {
  const posted: Record<string, unknown>[] = [];
  const bridge = createMcpAppsHostBridge({
    nonce: NONCE,
    theme,
    postToGuest: (message) => posted.push({ ...message }),
    ...options,
  });
  const say = (message: object, now = 0) =>
    bridge.handleGuestMessage({ jsonrpc: '2.0', __norvoWidget: NONCE, ...message }, { fromFrame: true, now });
  /** Returns the answer without the fields that every answer has. */
  const ask = async (method: string, params: unknown, now = 0) => {
    await say({ id: 7, method, params }, now);
    const { id, result, error } = posted.at(-1) ?? {};
    expect(id).toBe(7);
    return result ?? error;
  };
  return { bridge, posted, say, ask };
}

test('accepts only marked messages from its own page, and answers only requests', async () => {
  const { bridge, posted, say, ask } = openBridge();
  const message = { jsonrpc: '2.0', id: 1, method: 'ui/initialize', __norvoWidget: NONCE };
  expect(await bridge.handleGuestMessage(message, { fromFrame: false, now: 0 })).toBe(false);
  expect(await bridge.handleGuestMessage('{"type":"send"}', { fromFrame: true, now: 0 })).toBe(false);
  expect(await say({ ...message, __norvoWidget: 'x'.repeat(32) })).toBe(true);
  expect(await say({ method: 'ui/initialize' })).toBe(true);
  expect(posted).toEqual([]);
  expect(await ask('constructor', {})).toEqual({ code: -32601, message: 'Method not found: constructor' });
  expect(bridge.isInitialized()).toBe(false);
  await say({ method: 'ui/notifications/initialized' });
  expect(bridge.isInitialized()).toBe(true);

  const plugin = openBridge({ nonce: '' });
  const unmarked = { jsonrpc: '2.0', id: 1, method: 'norvo/entry.context' };
  await plugin.bridge.handleGuestMessage(unmarked, { fromFrame: true, now: 0, requireNonce: false });
  expect(plugin.posted).toEqual([{ jsonrpc: '2.0', id: 1, result: null }]);
});

test('a tool runs when it is allowed and the user has just touched the page', async () => {
  const onCallTool = vi.fn(async (name: string): Promise<unknown> => {
    if (name === 'fails') throw new Error('No such bed');
    return { text: 'rain', object: { mm: 3 }, nothing: undefined }[name];
  });
  const { bridge, ask } = openBridge({ allowedTools: ['text', 'object', 'nothing', 'fails'], onCallTool });
  const call = (name: unknown, now?: number) => ask('tools/call', { name, arguments: { a: 1 } }, now);
  const content = (text: string) => [{ type: 'text', text }];
  expect(await call('text')).toMatchObject({ code: -32001 });
  bridge.noteGesture(0);
  expect(await call('text', 1501)).toMatchObject({ code: -32001 });
  expect(await call('other')).toEqual({
    code: -32601,
    message: 'Tool not allowed by host policy: other',
  });
  expect(await call(' ')).toEqual({ code: -32601, message: 'Tool not allowed by host policy: <empty>' });
  expect(onCallTool).not.toHaveBeenCalled();

  expect(await call('text', 1500)).toEqual({ content: content('rain') });
  expect(await call('object')).toEqual({ content: content('{"mm":3}'), structuredContent: { mm: 3 } });
  expect(await call('nothing')).toEqual({ content: content('null') });
  expect(await call('fails')).toEqual({ code: -32000, message: 'No such bed' });
  expect(onCallTool).toHaveBeenLastCalledWith('fails', { a: 1 }, 7);
});

test('links, messages and conversations are validated before the callbacks receive them', async () => {
  const handler = vi.fn();
  const { bridge, ask } = openBridge({
    onOpenLink: handler,
    onQueueUserMessage: handler,
    onOpenSession: handler,
  });
  bridge.noteGesture(0);
  const refused: [method: string, params: object][] = [
    ['ui/open-link', { url: 'http://a.example' }],
    ['ui/open-link', { url: 'javascript:https://a' }],
    ['ui/message', { content: [{ type: 'image' }] }],
    ['norvo/session.open', { session_id: 'a'.repeat(129) }],
    ['norvo/secureInput.prompt', { action: ' ' }],
  ];
  for (const [method, params] of refused) expect(await ask(method, params)).toMatchObject({ code: -32602 });
  expect(handler).not.toHaveBeenCalled();

  await ask('ui/open-link', { url: ' HTTPS://a.example ' });
  await ask('ui/message', { content: [{ text: 'One' }, { text: '' }, { text: 'two' }] });
  await ask('norvo/session.open', { sessionId: 's-1' });
  expect(handler.mock.calls.flat()).toEqual(['HTTPS://a.example', 'One\ntwo', 's-1']);
});

test("data is synchronised in both directions, and a page's own change isn't sent back to it", async () => {
  let model: Record<string, unknown> = { trip: { days: 2, name: 'Bergen' } };
  const { bridge, posted, say } = openBridge({
    dataPaths: { days: '/trip/days', trip: '/trip/', note: '/note' },
    onDataModelChange: (path, value) => {
      model = { trip: { days: 5, name: 'Bergen' }, [path]: value };
      bridge.pushOuterDataModel(model);
    },
  });
  const change = (params: object) => say({ method: 'ui/notifications/data-model-change', params });
  bridge.pushOuterDataModel(model);
  bridge.pushOuterDataModel(structuredClone(model));
  expect(posted).toEqual([
    {
      jsonrpc: '2.0',
      method: 'ui/notifications/data-model-update',
      params: { values: { days: 2, trip: { days: 2, name: 'Bergen' }, note: undefined } },
    },
  ]);

  await change({ key: 'constructor', value: 1 });
  await change({ key: 'days', value: 5 });
  expect(model['/trip/days']).toBe(5);
  await change({ key: 'trip', value: 'Ann', subpath: '/name' });
  expect(model['/trip/name']).toBe('Ann');
  expect(posted).toHaveLength(1);
  bridge.pushOuterDataModel(model);
  expect(posted).toHaveLength(2);
});
