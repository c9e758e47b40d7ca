// @vitest-environment happy-dom
import { act } from 'react';
import { beforeEach, expect, test, vi } from 'vitest';
import { Modal } from '@/modal/modalManager';
import { apiSocket } from '@/sync/apiSocket';
import { invalidateHostPluginQueryCache } from '@/sync/hostPlugins/queryCache';
import { drawHook } from '@/utils/drawHook.fixture';
import { noteTime } from '@/utils/otherClocks';
import { askAgent } from '../agentDraft';
import { pauseInstance } from '../instanceActions';
import { useInboxSources } from './useInboxSources';

const { openPromptDraft } = vi.hoisted(() => ({ openPromptDraft: vi.fn() }));
vi.mock('@/components/drafts/promptDraft', () => ({ openPromptDraft }));
vi.mock('expo-router', () => ({ useIsFocused: () => true }));
vi.mock('@/sync/hostPlugins/pluginCatalogue', () => ({ fetchPluginCatalog: async () => [] }));
const machine = vi.spyOn(apiSocket, 'machineRPC');
const alert = vi.spyOn(Modal, 'alert').mockReturnValue();
const confirm = vi.spyOn(Modal, 'confirm').mockResolvedValue(true);
const SOURCE = { sourceId: 'mail', name: 'Mail' };

let answers: Record<string, unknown>;

beforeEach(() => {
  vi.clearAllMocks();
  invalidateHostPluginQueryCache();
  const list = { success: true, data: [] };
  const board = { id: 'board', messageSources: [{ id: 'news' }], externalCli: { statusCommand: 'status' } };
  answers = {
    'list-host-plugins': { success: true, plugins: [board] },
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

test('a connected source stays listed while the machine is slow to list its plugin', async () => {
  const inbox = await open();
  const isListed = () => inbox.now().sources.connected.some(({ sourceId }) => sourceId === 'news');
  await vi.waitFor(() => expect(isListed()).toBe(true));
  let answer = (_status: object) => {};
  answers['check-host-plugin-auth-status'] = new Promise<object>((resolve) => {
    answer = resolve;
  });
  answers['list-host-plugins'] = { success: false, error: 'busy' };
  invalidateHostPluginQueryCache();
  await act(() => inbox.now().load.reload());
  expect(isListed()).toBe(true);
  await act(async () => answer({ success: true, status: 'disconnected' }));
  await vi.waitFor(() => expect(isListed()).toBe(false));
});

test('after a change, also a refused one, all views have the same lists from one call', async () => {
  const views = [await open(), await open()];
  const [inbox] = views;
  if (!inbox) return expect.fail();
  const reads = () => machine.mock.calls.filter(([, method]) => method === 'inbox-source-status').length;
  const before = reads();
  answers['inbox-source-status'] = { success: true, data: [{ source: 'mail', state: 'paused' }] };
  await act(() => pauseInstance(inbox.now(), SOURCE));
  const states = () => views.map((view) => view.now().load.data?.sourceStatuses[0]?.state);
  await vi.waitFor(() => expect(states()).toEqual(['paused', 'paused']));
  expect([alert.mock.calls.length, reads() - before]).toEqual([1, 1]);
});

test('two quick presses open one draft, and a draft that no conversation takes is reported', async () => {
  const inbox = await open();
  openPromptDraft.mockResolvedValue({ kind: 'failed' });
  const { changes } = inbox.now();
  await act(async () => {
    askAgent(inbox.now(), { row: 'add', prompt: () => 'first' });
    askAgent(inbox.now(), { row: 'add', prompt: () => 'second' });
  });
  const draft = { machineId: 'm', prompt: 'first' };
  expect(openPromptDraft).toHaveBeenCalledExactlyOnceWith(expect.objectContaining(draft));
  expect(confirm).toHaveBeenCalledExactlyOnceWith('Error', expect.stringContaining('No machine connected.'));
  expect(changes.busy).toBe(false);
});

test("the next poll is counted down on the machine's own clock", async () => {
  const machineNow = Date.now() + 3_600_000;
  noteTime('m', machineNow);
  const status = { source: 'mail', state: 'receiving', nextPollAt: machineNow / 1000 + 600 };
  answers['inbox-source-status'] = { success: true, data: [status] };
  const { sources } = (await open()).now();
  noteTime('m', Date.now());
  expect(sources.connected[0]?.nextPoll).toContain('10 min');
});
