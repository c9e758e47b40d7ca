// @vitest-environment happy-dom
import { act } from 'react';
import { beforeEach, expect, test, vi } from 'vitest';
import { Modal } from '@/modal/modalManager';
import { apiSocket } from '@/sync/apiSocket';
import { HostPluginSchema } from '@/sync/hostPlugins/hostPlugin';
import { drawHook } from '@/utils/drawHook.fixture';
import { askAgent } from '../agentDraft';
import { pauseInstance, resumeInstance } from '../instanceActions';
import { useInboxSources } from './useInboxSources';

const { openPromptDraft, plugins } = vi.hoisted(() => ({ openPromptDraft: vi.fn(), plugins: vi.fn() }));
vi.mock('@/components/conversation/prompts/promptDraft', () => ({ openPromptDraft }));
vi.mock('expo-router', () => ({ useIsFocused: () => true }));
vi.mock('@/sync/hostPlugins/machinePlugins', async (original) => ({
  ...(await original<object>()),
  machineListHostPluginsWithCatalog: plugins,
}));
const machine = vi.spyOn(apiSocket, 'machineRPC');
const alert = vi.spyOn(Modal, 'alert').mockReturnValue();
const confirm = vi.spyOn(Modal, 'confirm').mockResolvedValue(true);
const SOURCE = { sourceId: 'mail', name: 'Mail' };

let answers: Record<string, unknown>;

beforeEach(() => {
  vi.clearAllMocks();
  plugins.mockResolvedValue({
    plugins: [
      HostPluginSchema.parse({
        id: 'board',
        name: 'Board',
        messageSources: [{ id: 'news' }],
        externalCli: { statusCommand: 'board status' },
      }),
    ],
  });
  const list = { success: true, data: [] };
  answers = {
    'inbox-subscription-list': { success: true, data: [{ id: 'mail' }] },
    'inbox-connector-templates': list,
    'inbox-source-sessions': list,
    'inbox-source-status': list,
    'check-host-plugin-auth-status': { success: true, status: 'connected' },
  };
  machine.mockImplementation(async (_machineId, method) => answers[method]);
});

async function open() {
  const inbox = drawHook(() => useInboxSources('m'));
  await vi.waitFor(() => act(async () => expect(inbox.now().load.loading).toBe(false)));
  return inbox;
}

test('a connected source stays listed while the machine is slow to tell of its plugin', async () => {
  const inbox = await open();
  const isListed = () => inbox.now().sources.connected.some(({ sourceId }) => sourceId === 'news');
  await vi.waitFor(() => expect(isListed()).toBe(true));
  let answer = (_status: object) => {};
  answers['check-host-plugin-auth-status'] = new Promise<object>((resolve) => {
    answer = resolve;
  });
  plugins.mockResolvedValueOnce({ plugins: [], machineError: 'list-host-plugins timed out' });
  await act(() => inbox.now().load.reload());
  expect(isListed()).toBe(true);
  await act(async () => answer({ success: true, status: 'disconnected' }));
  await vi.waitFor(() => expect(isListed()).toBe(false));
});

test('a refused pause leaves the lists, and a refused resume reads them again', async () => {
  const inbox = await open();
  const reads = () => plugins.mock.calls.length;
  await act(() => pauseInstance(inbox.now(), SOURCE));
  expect([alert.mock.calls.length, reads()]).toEqual([1, 1]);
  await act(async () => resumeInstance(inbox.now(), 'mail'));
  await vi.waitFor(() => expect([alert.mock.calls.length, reads()]).toEqual([2, 2]));
});

test('two quick presses open one draft, and one that no conversation takes is told of', async () => {
  const inbox = await open();
  openPromptDraft.mockResolvedValue({ kind: 'failed' });
  const { changes } = inbox.now();
  await act(async () => {
    askAgent(inbox.now(), { row: 'add', purpose: 'Connect', prompt: () => 'first' });
    askAgent(inbox.now(), { row: 'add', purpose: 'Connect', prompt: () => 'second' });
  });
  expect(openPromptDraft).toHaveBeenCalledExactlyOnceWith({
    machineId: 'm',
    prompt: 'first',
    purpose: 'Connect',
  });
  expect(confirm).toHaveBeenCalledExactlyOnceWith('Error', expect.stringContaining('No machine connected.'));
  expect(changes.busy).toBe(false);
});
