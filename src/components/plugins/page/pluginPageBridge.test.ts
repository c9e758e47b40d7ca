import { beforeEach, expect, test, vi } from 'vitest';
import { manualCalls } from '@/loading/manualCalls.fixture';
import { apiSocket } from '@/sync/apiSocket';
import { createPluginPageBridge, type PluginPageBridgeOptions } from './pluginPageBridge';

const THEME = { dark: false, text: '', muted: '', bg: '', panel: '', accent: '', accentOn: '', divider: '' };

let machine: ReturnType<typeof manualCalls<[string, string, unknown], unknown>>;
beforeEach(() => {
  machine = manualCalls();
  vi.spyOn(apiSocket, 'machineRPC').mockImplementation(machine.call);
});

const called = (times: number) => vi.waitFor(() => expect(machine.calls).toHaveLength(times));

function openBridge(options: Partial<PluginPageBridgeOptions> = {}) {
  const posted: unknown[] = [];
  const askSecret = vi.fn();
  const openSession = vi.fn();
  const bridge = createPluginPageBridge({
    machineId: 'm',
    pluginId: 'p',
    allowedMethods: ['read'],
    theme: THEME,
    locale: 'en',
    post: (text) => posted.push(JSON.parse(text)),
    askSecret,
    openSession,
    ...options,
  });
  const ask = (method: string, params?: object, id: unknown = 1) =>
    bridge.handleMessage({ __norvo: true, id, method, params });
  const askMcp = (method: string, params: object) =>
    bridge.handleMessage({ jsonrpc: '2.0', id: 1, method, params });
  return { bridge, posted, askSecret, openSession, ask, askMcp };
}

test('a page calls the methods it declares, for its owner and within its context alone', async () => {
  const { ask, askMcp, posted } = openBridge({
    ownerSessionId: 's',
    contextParams: { project_dir: '/ours' },
  });
  const reading = ask('read', { day: 1, sessionId: 'theirs', project_dir: '/theirs' }, 7);
  await called(1);
  await machine.answer(0, { capabilities: ['plugin-owner-session-scope-v1'] });
  await called(2);
  expect(machine.calls[1]?.args.slice(0, 3)).toEqual([
    'm',
    'plugin-rpc',
    { pluginId: 'p', method: 'read', ownerSessionId: 's', params: { day: 1, project_dir: '/ours' } },
  ]);
  await machine.answer(1, { data: 'Beans' });
  await reading;
  await ask('erase');
  await askMcp('tools/call', { name: 'erase' });
  expect(posted).toEqual([
    { __norvoReply: true, id: 7, success: true, data: 'Beans' },
    { __norvoReply: true, id: 1, success: false, error: 'method not allowed: erase' },
    expect.objectContaining({
      error: expect.objectContaining({ message: expect.stringContaining('erase') }),
    }),
  ]);
  expect(machine.calls).toHaveLength(2);
});

test('the call of a page that closed while its owner was checked is dropped', async () => {
  const { bridge, ask, posted } = openBridge({ ownerSessionId: 's' });
  const reading = ask('read');
  await called(1);
  bridge.close();
  await machine.answer(0, { capabilities: ['plugin-owner-session-scope-v1'] });
  await reading;
  expect(machine.calls).toHaveLength(1);
  expect(posted).toEqual([]);
});

test('a page that belongs to a conversation cannot ask for a secret, by either protocol', async () => {
  const bound = openBridge({ ownerSessionId: 's' });
  await bound.ask('platform.secureInput.prompt', { action: 'key' });
  await bound.askMcp('norvo/secureInput.prompt', { action: 'key' });
  const error = 'Scoped secure input is not supported by this host';
  expect(bound.posted).toEqual([
    { __norvoReply: true, id: 1, success: false, error },
    { jsonrpc: '2.0', id: 1, error: { code: -32000, message: error } },
  ]);
  expect(bound.askSecret).not.toHaveBeenCalled();

  const free = openBridge();
  await free.ask('platform.secureInput.prompt', { action: '' });
  expect(free.askSecret).not.toHaveBeenCalled();
  await free.askMcp('norvo/secureInput.prompt', { action: 'key', title: 5, args: { a: 1, b: null } });
  expect(free.askSecret).toHaveBeenCalledWith({ action: 'key', args: { a: '1', b: '' } });
});

test('a page opens a conversation after it has its answer; invalid messages get none', async () => {
  const { bridge, ask, posted, openSession } = openBridge();
  openSession.mockImplementation(() => expect(posted).toHaveLength(1));
  await ask('platform.session.open', { session_id: ' a:1 ' });
  expect(openSession).toHaveBeenCalledExactlyOnceWith('a:1');
  await ask('platform.session.open', { session_id: 'a b' });
  expect(posted.at(-1)).toMatchObject({ success: false, error: 'invalid session_id' });
  for (const message of ['{', { id: 1, method: 'read' }, { __norvo: true, method: 'read' }])
    await bridge.handleMessage(message);
  expect(posted).toHaveLength(2);
});
