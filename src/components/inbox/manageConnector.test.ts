import { beforeEach, expect, test, vi } from 'vitest';
import { Modal } from '@/modal/modalManager';
import { apiSocket } from '@/sync/apiSocket';
import { mountPrompt } from './agentDraft';
import { deleteConnector, renameConnector } from './manageConnector';

const { openPromptDraft } = vi.hoisted(() => ({ openPromptDraft: vi.fn(async () => ({ kind: 'wobba' })) }));
vi.mock('@/components/drafts/promptDraft', () => ({ openPromptDraft }));
const machine = vi.spyOn(apiSocket, 'machineRPC');
const ask = { prompt: vi.spyOn(Modal, 'prompt'), confirm: vi.spyOn(Modal, 'confirm') };
const alert = vi.spyOn(Modal, 'alert').mockReturnValue();
const steps: string[] = [];
const managed = {
  machineId: 'm',
  sourceId: 'mail',
  reload: async () => steps.push('reload'),
  onDeleted: () => steps.push('closed'),
  templates: [{ templateId: 'email', driver: 'imap', displayName: 'Email' }],
};
const CONNECTOR = { source: 'mail', displayName: 'Work', platform: 'imap', updatedAt: 7, sessionId: 's' };

let connector: object | null;
let refusal: string | undefined;

beforeEach(() => {
  vi.clearAllMocks();
  steps.length = 0;
  connector = CONNECTOR;
  refusal = undefined;
  machine.mockImplementation(async (_machineId, method, params) => {
    if (method === 'inbox-connector-delete-preflight')
      return { success: connector !== null, data: connector };
    steps.push(`${method} ${JSON.stringify(params)}`);
    return refusal ? { success: false, error: refusal } : { success: true, data: {} };
  });
});

test.each([
  [null, [], 0],
  [' Work ', [], 0],
  ['  ', [], 1],
  [
    'Home',
    ['inbox-connector-rename {"source":"mail","displayName":"Home","expectedUpdatedAt":7}', 'reload'],
    0,
  ],
])('renaming to %j does %o', async (typed, done, alerts) => {
  ask.prompt.mockResolvedValueOnce(typed);
  await renameConnector(managed);
  expect(steps).toEqual(done);
  expect(alert).toHaveBeenCalledTimes(alerts);
});

test('a deleted connector leaves its bot, for which an agent can clean up', async () => {
  ask.confirm.mockResolvedValue(true);
  await deleteConnector(managed);
  expect(steps).toEqual([
    'inbox-connector-delete {"source":"mail","expectedUpdatedAt":7,"expectedSessionId":"s"}',
    'closed',
    'reload',
  ]);
  expect(ask.confirm.mock.calls[0]?.[1]).toContain('Platform: Email\nConnector ID: mail\nBot ID: -\n');
  const prompt = expect.stringContaining('Platform: imap; former connector ID: mail;');
  expect(openPromptDraft).toHaveBeenCalledExactlyOnceWith({ machineId: 'm', prompt });
});

test('a connector that belongs to the cloud, or that has changed, is not deleted', async () => {
  ask.confirm.mockResolvedValue(true);
  connector = { ...CONNECTOR, canDelete: false };
  await deleteConnector(managed);
  expect(steps).toEqual([]);
  expect(alert.mock.calls[0]?.[1]).toContain('(cloud-owned)');

  connector = CONNECTOR;
  refusal = 'It has changed.';
  await deleteConnector(managed);
  expect(steps.at(-1)).toBe('reload');
  expect(steps).not.toContain('closed');
  expect(alert).toHaveBeenLastCalledWith('Could not delete the connector profile', 'It has changed.');
  expect(openPromptDraft).not.toHaveBeenCalled();
});

test('a connector that has been deleted elsewhere leaves the list', async () => {
  connector = null;
  await deleteConnector(managed);
  expect(steps).toEqual(['reload']);
  expect(alert).toHaveBeenCalledOnce();
});

test('the name of a connector can neither end nor change the command in a prompt', () => {
  const prompt = mountPrompt({ name: 'Ops "night" `id` $(id) \\', sourceId: 'ops' });
  expect(prompt).toContain('The connector “Ops "night" `id` $(id) \\” is mounted in');
  expect(prompt).toContain(
    'norvo-host-cli inbox bind ops --new-wobba --name "Ops \\"night\\" \\`id\\` \\$(id) \\\\"`',
  );
});
