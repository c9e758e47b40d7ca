/** Changes on the local platform's machine, which makes them, and whose answers are lost. */
import { createHash } from 'node:crypto';
import { afterAll, beforeAll, describe, expect, test, vi } from 'vitest';
import { refusalOf } from '@/utils/refusalOf';
import { UnansweredChange } from '@/utils/rpcError';
import { startTestMachine, type TestMachine } from '../../../local-platform/machine/testMachine';
import { apiSocket } from '../apiSocket';
import {
  machineInstallHostPluginPackage,
  machineUninstallHostPluginPackage,
} from '../hostPlugins/installHostPlugin';
import { machineSetHostPluginEnabled, machineStartHostPluginAuth } from '../hostPlugins/machinePlugins';
import { clearSearchKey, setSearchBackend } from '../hostPlugins/searchBackends';
import { machineConnectSubscription, machineDisconnectSubscription } from '../hostPlugins/subscriptionOps';
import { LlmProfileInputSchema } from '../models/llmProfile';
import { deleteVaultEntry, describeVaultEntry, lockVault } from '../vault/vaultClient';
import {
  machineDeleteVideoBackend,
  machineSaveVideoBackend,
  machineSetDecisionBackend,
  machineSetDecisionEndpoint,
  machineSetDecisionModel,
  machineSetDefaultImageBackend,
} from './generationBackends';
import {
  machineInboxConnectorDeletePreflight,
  machineInboxDeleteConnector,
  machineInboxRenameConnector,
  machineInboxSetGroupDefault,
} from './inboxConnectors';
import {
  machineInboxBindSource,
  machineInboxDisconnectSource,
  machineInboxResumeSource,
  machineInboxUnbindSource,
} from './inboxSources';
import {
  machineCreateAgent,
  machineDeleteAgent,
  machineResetMarketConfig,
  machineSetMarketConfig,
} from './marketsAndAgents';
import { machineAddMCPServer, machineRemoveMCPServer, machineToggleMCPServer } from './mcpServers';
import { machineListProfiles } from './modelLists';
import {
  machineApplyProfilePreset,
  machineDeleteProfile,
  machineResetDefaultProfile,
  machineSaveProfile,
  machineSaveProfilesBatch,
  machineSetDefaultProfile,
  machineSetLightModel,
} from './profiles';
import {
  machineCreateScheduledTask,
  machineDeleteScheduledTask,
  machineRunScheduledTaskNow,
  machineToggleScheduledTask,
  machineUpdateScheduledTask,
  readScheduledTasks,
} from './scheduledTasks';
import { machineDeleteSkill, machineSetSkillEnabled, machineSkillhubInstall, skillLists } from './skills';
import {
  machineWobbaCreate,
  machineWobbaDelete,
  machineWobbaTaskCreate,
  machineWobbaTaskRemove,
  machineWobbaUpdate,
} from './wobbas';
import { machineListWorkItemsStrict, machineStopRun } from './workItems';

let local: TestMachine;
let sent: string[] = [];
let lost = '';

beforeAll(async () => {
  local = await startTestMachine();
  vi.spyOn(apiSocket, 'machineRPC').mockImplementation(async (_machine, method, params) => {
    const name = method === 'plugin-rpc' ? String(params.method) : method;
    sent.push(name);
    const answer = local.onMachine(method, params);
    if (name !== lost) return answer;
    await answer.catch(() => {});
    throw new UnansweredChange('operation has timed out');
  });
});
afterAll(() => local.end());

const schedule = { kind: 'cron', expr: '0 9 * * *' };
const rent = { task_prompt: 'Pay the rent', schedule };
const basil = { name: 'Basil', color: '#123456', memoryMode: 'shared' } as const;
const notes = {
  id: 'notes',
  name: 'Notes',
  enabled: true,
  protocol: 'legacy',
  transport: { type: 'stdio', command: 'notes' },
} as const;

const pruner = { id: 'pruner', name: 'Pruner', description: '', scope: 'global' } as const;
const HUB = 'https://skills.example/mine';
const CHAT = 'garden-chat';

/** A connector is changed as the user saw it. */
async function asSeen() {
  const preflight = await machineInboxConnectorDeletePreflight('m', CHAT);
  return preflight.success ? preflight.data : expect.fail(preflight.error);
}

const endpoint = { api_key: 'typed key', base_url: 'https://lab', model: 'x', temperature: 1, max_tokens: 1 };
const profile = (id: string) => LlmProfileInputSchema.parse({ id, chat: endpoint, compress: endpoint });
const video = { id: 'own', name: 'Own', model: 'x', baseUrl: 'https://lab' };

function packageOf(pluginId: string, plugin = {}) {
  const shown = { name: pluginId, ...plugin };
  const archive = JSON.stringify({ id: pluginId, version: '1.2.0', plugin: shown, code: '{}' });
  const sha256 = createHash('sha256').update(archive).digest('hex');
  const archiveUrl = `data:,${encodeURIComponent(archive)}`;
  return { pluginId, version: '1.2.0', artifacts: [{ platform: 'all', archiveUrl, sha256 }] };
}

let taskId = '';
let wobbaId = '';

const CHANGES: [method: string, change: () => Promise<unknown>][] = [
  [
    'create-scheduled-task',
    async () => {
      const old = await local.onMachine<{ task: { id: string } }>('create-scheduled-task', rent);
      await readScheduledTasks('m');
      const answer = await machineCreateScheduledTask('m', rent);
      taskId = answer.task?.id ?? '';
      expect(taskId).not.toBe(old.task.id);
      return answer;
    },
  ],
  [
    'update-scheduled-task',
    () => machineUpdateScheduledTask('m', taskId, { task_prompt: 'Pay it', workdir: null, name: 'Rent' }),
  ],
  ['set-scheduled-task-status', () => machineToggleScheduledTask('m', taskId, false)],
  ['run-scheduled-task-now', () => machineRunScheduledTaskNow('m', taskId)],
  [
    'stop-run',
    async () => {
      const [running] = await machineListWorkItemsStrict('m', {}, { inFlightOnly: true });
      return machineStopRun('m', running?.id ?? '');
    },
  ],
  ['delete-scheduled-task', () => machineDeleteScheduledTask('m', taskId)],
  ['add-mcp-server', () => machineAddMCPServer('m', notes)],
  ['toggle-mcp-server', () => machineToggleMCPServer('m', 'notes', false)],
  ['remove-mcp-server', () => machineRemoveMCPServer('m', 'notes')],
  [
    'wobba-create',
    async () => {
      wobbaId = (await machineWobbaCreate('m', basil)).id;
    },
  ],
  ['wobba-update', () => machineWobbaUpdate('m', { wobbaId, name: 'Sage' })],
  ['wobba-task-create', () => machineWobbaTaskCreate('m', { wobbaId, projectDir: `${local.folder}/beds` })],
  ['wobba-task-remove', () => machineWobbaTaskRemove('m', { wobbaId: 'clover', todoId: 'clover-week-30' })],
  ['wobba-delete', () => machineWobbaDelete('m', wobbaId)],
  ['create-agent', () => machineCreateAgent('m', pruner)],
  ['delete-agent', () => machineDeleteAgent('m', 'pruner')],
  ['set-market-config', () => machineSetMarketConfig('m', 'skillhub', HUB)],
  ['reset-market-config', () => machineResetMarketConfig('m', 'skillhub')],
  [
    'skillhub-install',
    async () => {
      await skillLists.read('m');
      return machineSkillhubInstall('m', 'agent-browser', 'Browser');
    },
  ],
  ['set-skill-enabled', () => machineSetSkillEnabled('m', 'agent-browser', false, 'settings_toggle')],
  ['delete-skill', () => machineDeleteSkill('m', 'agent-browser')],
  ['inbox-room-policy-set', () => machineInboxSetGroupDefault('m', CHAT, 'smart')],
  ['inbox-disconnect-source', () => isAccepted(machineInboxDisconnectSource('m', CHAT))],
  ['inbox-resume-source', () => isAccepted(machineInboxResumeSource('m', CHAT))],
  ['inbox-unbind-source', () => isAccepted(machineInboxUnbindSource('m', CHAT))],
  ['inbox-bind-source', () => isAccepted(machineInboxBindSource('m', CHAT, 'clover-main'))],
  [
    'inbox-connector-rename',
    async () => machineInboxRenameConnector('m', { ...(await asSeen()), displayName: 'Shed' }),
  ],
  ['install-host-plugin-from-artifacts', () => machineInstallHostPluginPackage('m', packageOf('beds'))],
  ['set-host-plugin-enabled', () => machineSetHostPluginEnabled('m', 'beds', false)],
  ['uninstall-host-plugin-package', () => machineUninstallHostPluginPackage('m', 'beds')],
  ['start-host-plugin-auth', () => machineStartHostPluginAuth('m', 'neighbours')],
  ['inbox-connector-delete', async () => machineInboxDeleteConnector('m', await asSeen())],
  [
    'save-profile',
    async () => {
      await machineListProfiles('m');
      return machineSaveProfile('m', profile('a'));
    },
  ],
  [
    'save-profiles-batch',
    async () => {
      const answer = await machineSaveProfilesBatch('m', [profile('a'), profile('b')]);
      expect(answer).toMatchObject({ addedIds: ['b'], skippedIds: ['a'] });
    },
  ],
  ['set-default-profile', () => machineSetDefaultProfile('m', 'b')],
  ['reset-default-profile', () => machineResetDefaultProfile('m')],
  ['set-light-model', () => machineSetLightModel('m', 'b')],
  ['delete-profile', () => machineDeleteProfile('m', 'b')],
  [
    'apply-profile-preset',
    async () => {
      const models = [{ id: 'yew', name: 'Yew' }];
      const profilePresets = { name: 'Hedge', compressModelId: 'yew', models };
      await machineInstallHostPluginPackage('m', packageOf('hedge', { profilePresets }));
      const answer = await machineApplyProfilePreset('m', 'hedge', 'gh-key', { modelIds: ['yew'] });
      expect(answer).toMatchObject({ count: 1, promotedDefault: false });
    },
  ],
  ['save-image-backend', () => machineSaveVideoBackend('m', { ...video, credentialRef: 'typed key' })],
  ['set-default-image-backend', () => machineSetDefaultImageBackend('m', null, 'videoGeneration')],
  ['delete-video-backend', () => machineDeleteVideoBackend('m', 'own')],
  ['set-decision-backend', () => machineSetDecisionBackend('m', 'disabled')],
  ['set-decision-backend', () => machineSetDecisionModel('m', 'own-server', '')],
  ['set-decision-endpoint', () => machineSetDecisionEndpoint('m', 'own-server', 'https://lab')],
  ['set-search-backend', () => setSearchBackend('m', 'disabled')],
  ['set-search-provider-key', () => clearSearchKey('m', 'thicket')],
  ['disconnect-subscription', () => machineDisconnectSubscription('m', 'claude', true)],
  ['connect-subscription', () => machineConnectSubscription('m', 'claude')],
  ['describe', () => describeVaultEntry('m', 'github-token', ' For the garden ')],
  ['delete', () => deleteVaultEntry('m', 'github-token')],
  ['lock', () => lockVault('m')],
];

const isAccepted = async (change: Promise<unknown>) => ({ success: !!(await change) });

// What one change makes, the next ones change and delete.
describe('one after another', { shuffle: false }, () => {
  test.each(CHANGES)('%s was done, though its answer was lost', async (method, change) => {
    sent = [];
    lost = method;
    expect(refusalOf(await change())).toBeNull();
    expect(sent.filter((name) => name === method)).toEqual([method]);
  });
});

test('a refusal that is lost does not pass for success', async () => {
  vi.useFakeTimers();
  lost = 'wobba-create';
  const refused = expect(machineWobbaCreate('m', { ...basil, name: 'Clover' })).rejects.toThrow('No answer');
  await vi.runAllTimersAsync();
  await refused;
  vi.useRealTimers();
});
