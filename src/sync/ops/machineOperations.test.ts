import { beforeEach, expect, test, vi } from 'vitest';
import { apiSocket } from '../apiSocket';
import * as backends from './generationBackends';
import * as connectors from './inboxConnectors';
import * as sources from './inboxSources';
import * as markets from './marketsAndAgents';
import * as mcp from './mcpServers';
import * as plugins from './plugins';
import * as profiles from './profiles';
import * as remote from './remoteControl';
import * as tasks from './scheduledTasks';
import * as skills from './skills';
import * as wobbas from './wobbas';
import * as work from './workItems';
import * as workspace from './workspace';

const machine = vi.spyOn(apiSocket, 'machineRPC');

beforeEach(() => {
  machine.mockReset();
});

type Call = () => Promise<unknown>;

const SENT: [method: string, params: object, call: Call][] = [
  ['delete-profile', { profileId: 'p' }, () => profiles.machineDeleteProfile('m', 'p')],
  [
    'apply-profile-preset',
    { pluginId: 'kimi', apiKey: 'typed key' },
    () => profiles.machineApplyProfilePreset('m', 'kimi', 'typed key'),
  ],
  ['set-default-profile', { profileId: 'p' }, () => profiles.machineSetDefaultProfile('m', 'p')],
  ['reset-default-profile', {}, () => profiles.machineResetDefaultProfile('m')],
  ['set-light-model', { profileId: null, lane: 'chat' }, () => profiles.machineSetLightModel('m', null)],
  ['set-model-config', { models: [] }, () => profiles.machineSetModelConfig('m', [])],
  ['reset-model-config', {}, () => profiles.machineResetModelConfig('m')],
  ['set-dispatch-tier', { tier: 't', profileId: 'p' }, () => profiles.machineSetDispatchTier('m', 't', 'p')],
  ['get-local-usage', { period: '7days' }, () => profiles.machineGetLocalUsage('m', '7days')],
  [
    'save-image-backend',
    { id: 'b', capability: 'videoGeneration' },
    () => backends.machineSaveVideoBackend('m', { id: 'b' }),
  ],
  [
    'set-default-image-backend',
    { backend: null, capability: 'imageGeneration' },
    () => backends.machineSetDefaultImageBackend('m', null),
  ],
  ['set-decision-backend', { backend: null }, () => backends.machineSetDecisionBackend('m', null)],
  [
    'set-decision-backend',
    { modelBackend: 'b', model: 'x' },
    () => backends.machineSetDecisionModel('m', 'b', 'x'),
  ],
  [
    'set-decision-endpoint',
    { backend: 'b', url: null },
    () => backends.machineSetDecisionEndpoint('m', 'b', null),
  ],
  [
    'set-decision-key',
    { backend: 'b', reference: 'secret://vault/k' },
    () => backends.machineSetDecisionKey('m', 'b', 'secret://vault/k'),
  ],
  ['remote-control-status', {}, () => remote.remoteControlStatus('m')],
  ['stop-run', { runId: 'r' }, () => work.machineStopRun('m', 'r')],
  ['get-run-logs', { runId: 'r', lines: 100 }, () => work.machineGetRunLogs('m', 'r')],
  ['mark-notification-read', { id: 'n' }, () => work.machineMarkNotificationRead('m', 'n')],
  [
    'target-page-response',
    { agentId: 'a', response: { ok: 1 } },
    () => work.machineTargetPageResponse('m', 'a', { ok: 1 }),
  ],
  [
    'update-scheduled-task',
    { id: 't', workdir: null },
    () => tasks.machineUpdateScheduledTask('m', 't', { id: 'other', workdir: null }),
  ],
  [
    'set-scheduled-task-status',
    { id: 't', status: 'paused' },
    () => tasks.machineToggleScheduledTask('m', 't', false),
  ],
  ['run-scheduled-task-now', { id: 't' }, () => tasks.machineRunScheduledTaskNow('m', 't')],
  [
    'plugin-rpc',
    { pluginId: 'p', method: 'go', params: {} },
    () => plugins.machineCallPluginRpc('m', 'p', 'go'),
  ],
  [
    'get-host-plugin-page',
    { pluginId: 'p', page: 'index' },
    () => plugins.machineGetHostPluginPage('m', 'p'),
  ],
  [
    'start-plugin-page-bridge',
    { pluginId: 'p', sessionId: 's', contextParams: { tab: 1 } },
    () => plugins.machineStartPluginPageBridge('m', 'p', 's', { tab: 1 }),
  ],
  ['stop-plugin-page-bridge', { sessionId: 's' }, () => plugins.machineStopPluginPageBridge('m', 's')],
  ['call-mcp-tool', { name: 'draw', arguments: {} }, () => plugins.machineCallMcpTool('m', 'draw')],
  [
    'feature-flags-set',
    { feature: 'live', enabled: true },
    () => plugins.machineSetFeatureFlag('m', 'live', true),
  ],
  [
    'set-skill-enabled',
    { skillId: 's', enabled: false, reason: 'settings_toggle' },
    () => skills.machineSetSkillEnabled('m', 's', false, 'settings_toggle'),
  ],
  ['skillhub-featured', {}, () => skills.machineSkillhubFeatured('m')],
  ['skillhub-search', { query: 'pdf', limit: 30 }, () => skills.machineSkillhubSearch('m', 'pdf')],
  [
    'skillhub-install',
    { slug: 'pdf', displayName: 'PDF' },
    () => skills.machineSkillhubInstall('m', 'pdf', 'PDF'),
  ],
  ['remove-mcp-server', { serverId: 's' }, () => mcp.machineRemoveMCPServer('m', 's')],
  ['toggle-mcp-server', { serverId: 's', enabled: true }, () => mcp.machineToggleMCPServer('m', 's', true)],
  ['get-market-config', {}, () => markets.machineGetMarketConfig('m')],
  [
    'set-market-config',
    { marketType: 'skillhub', url: 'https://hub' },
    () => markets.machineSetMarketConfig('m', 'skillhub', 'https://hub'),
  ],
  ['reset-market-config', { marketType: 'plugin' }, () => markets.machineResetMarketConfig('m', 'plugin')],
  [
    'market-search',
    { marketType: 'plugin', query: 'q' },
    () => markets.machineMarketSearch('m', 'plugin', 'q'),
  ],
  [
    'market-install',
    { marketType: 'plugin', url: 'https://p', targetDir: '/d' },
    () => markets.machineMarketInstall('m', 'plugin', 'https://p', '/d'),
  ],
  ['a2a-call', { url: 'https://a', text: 'hi' }, () => markets.machineA2ACall('m', 'https://a', ' hi ')],
  [
    'inbox-connector-delete',
    { source: 's', expectedUpdatedAt: 7 },
    () => connectors.machineInboxDeleteConnector('m', { source: 's', updatedAt: 7, sessionId: null }),
  ],
  [
    'inbox-connector-rename',
    { source: 's', displayName: 'Mail', expectedUpdatedAt: 7 },
    () => connectors.machineInboxRenameConnector('m', { source: 's', updatedAt: 7, displayName: 'Mail' }),
  ],
  [
    'inbox-room-policy-set',
    { source: 's', routeKey: '*', tier: 'smart' },
    () => connectors.machineInboxSetGroupDefault('m', 's', 'smart'),
  ],
  [
    'inbox-migrate-to-machine-complete',
    { source: 's', targetMachineId: 'n' },
    () => connectors.machineInboxMigrateToMachineComplete('m', { source: 's', targetMachineId: 'n' }),
  ],
  [
    'workspace-list',
    { path: '.', limit: 500, workspace_root: '/home' },
    () => workspace.machineWorkspaceList('m', undefined, { limit: 500, workspaceRoot: '/home' }),
  ],
  [
    'workspace-read',
    { path: 'a', offset: 0, encoding: 'utf8' },
    () => workspace.machineWorkspaceRead('m', 'a', { offset: 0, encoding: 'utf8' }),
  ],
  ['workspace-stat', { paths: ['a'] }, () => workspace.machineWorkspaceStat('m', ['a'])],
  ['workspace-mkdir', { path: 'a' }, () => workspace.machineWorkspaceMkdir('m', 'a')],
  ['workspace-git-file-diff', { path: 'a' }, () => workspace.machineWorkspaceGitFileDiff('m', 'a')],
  ['wobba-delete', { wobbaId: 'w' }, () => wobbas.machineWobbaDelete('m', 'w')],
];

test.each(SENT)('%s is sent with what its operation was given', async (method, params, call) => {
  machine.mockResolvedValue({ success: true });
  await call();
  const [id, sentMethod, sentParams] = machine.mock.lastCall ?? [];
  expect([id, sentMethod, sentParams]).toStrictEqual(['m', method, params]);
});

const refused = { success: false, error: 'offline' };
const FOLDED: [name: string, result: unknown, call: Call][] = [
  ['list-subagents', [], () => work.machineListSubAgents('m')],
  ['stop-run', refused, () => work.machineStopRun('m', 'r')],
  ['get-run-logs', 'The logs could not be fetched: offline', () => work.machineGetRunLogs('m', 'r')],
  ['update-scheduled-task', refused, () => tasks.machineUpdateScheduledTask('m', 't', {})],
  ['run-scheduled-task-now', refused, () => tasks.machineRunScheduledTaskNow('m', 't')],
  ['list-skills', { skills: [], error: 'offline' }, () => skills.machineListSkills('m')],
  ['list-skills, light', { skills: [], error: 'offline' }, () => skills.machineListSkillsLite('m')],
  ['skillhub-featured', { ...refused, skills: [] }, () => skills.machineSkillhubFeatured('m')],
  ['toggle-mcp-server', refused, () => mcp.machineToggleMCPServer('m', 's', true)],
  ['market-search', refused, () => markets.machineMarketSearch('m', 'plugin', 'q')],
  ['get-host-plugin-page', null, () => plugins.machineGetHostPluginPage('m', 'p')],
  ['start-plugin-page-bridge', false, () => plugins.machineStartPluginPageBridge('m', 'p', 's', {})],
  ['stop-plugin-page-bridge', false, () => plugins.machineStopPluginPageBridge('m', 's')],
  ['inbox-connector-templates', [], () => sources.machineInboxConnectorTemplates('m')],
  ['inbox-source-sessions', [], () => sources.machineInboxSourceSessions('m')],
  [
    'inbox-connector-delete-preflight',
    refused,
    () => connectors.machineInboxConnectorDeletePreflight('m', 's'),
  ],
  ['inbox-rooms', null, () => connectors.machineInboxGroupState('m', 's')],
  [
    'inbox-room-policy-set',
    { ok: false, error: 'offline' },
    () => connectors.machineInboxSetGroupDefault('m', 's', 'mention'),
  ],
  ['workspace-list', null, () => workspace.machineWorkspaceList('m')],
  ['workspace-stat', [], () => workspace.machineWorkspaceStat('m', ['a'])],
  ['workspace-mkdir', refused, () => workspace.machineWorkspaceMkdir('m', 'a')],
  ['workspace-git-file-diff', null, () => workspace.machineWorkspaceGitFileDiff('m', 'a')],
];

test.each(FOLDED)('%s never fails', async (_name, result, call) => {
  machine.mockRejectedValue(new Error('offline'));
  expect(await call()).toEqual(result);
});

const STRICT: [name: string, call: Call][] = [
  ['list-work-items', () => work.machineListWorkItems('m')],
  ['list-scheduled-tasks', () => tasks.machineListScheduledTasks('m')],
  ['list-mcp-servers', () => mcp.machineListMCPServers('m')],
  ['inbox-connector-templates', () => sources.machineInboxConnectorTemplatesStrict('m')],
  ['inbox-subscription-list', () => sources.machineInboxSubscriptionListStrict('m')],
  ['inbox-source-status', () => sources.machineInboxSourceStatusStrict('m')],
  ['inbox-source-sessions', () => sources.machineInboxSourceSessionsStrict('m')],
  ['list-agents', () => markets.machineListAgents('m')],
  ['wobba-list', () => wobbas.machineWobbaList('m')],
  ['wobba-delete', () => wobbas.machineWobbaDelete('m', 'w')],
  ['export-profiles', () => profiles.machineExportProfiles('m')],
  ['list-decision-backends', () => backends.machineListDecisionBackends('m')],
  ['call-mcp-tool', () => plugins.machineCallMcpTool('m', 'draw')],
  ['feature-flags-set', () => plugins.machineSetFeatureFlag('m', 'live', true)],
];

test.each(STRICT)("%s passes on the machine's refusal and the connection's failure", async (_name, call) => {
  machine.mockResolvedValueOnce({ success: false, error: 'wobba_delete_default' });
  await expect(call()).rejects.toThrow('wobba_delete_default');
  machine.mockRejectedValueOnce(new Error('offline'));
  await expect(call()).rejects.toThrow('offline');
});

test('a change of a source distinguishes an offline machine from a refusal', async () => {
  machine.mockResolvedValue({ success: false });
  expect(await sources.machineInboxBindSource('m', 's', 'a')).toBeNull();
  expect(await sources.machineInboxResumeSource('m', 's')).toBe(false);
  machine.mockRejectedValue(new Error('offline'));
  await expect(sources.machineInboxBindSource('m', 's', 'a')).rejects.toThrow('offline');
  await expect(sources.machineInboxResumeSource('m', 's')).rejects.toThrow('offline');
});

test('a persona has every field that the machine sends', async () => {
  machine.mockResolvedValueOnce({ success: true, wobba: { id: 'w', color: '#fff' } });
  expect(await wobbas.machineWobbaOpen('m')).toMatchObject({ id: 'w', color: '#fff', isDefault: false });
  expect(machine.mock.lastCall?.[2]).toStrictEqual({});
  machine.mockResolvedValueOnce({ success: true });
  await expect(wobbas.machineWobbaOpen('m', 'w')).rejects.toThrow('wobba-open gave no persona');
});

test('a refusal without a text gets one', async () => {
  machine.mockResolvedValue({ success: false });
  await expect(plugins.machineCallMcpTool('m', 'draw')).rejects.toThrow('MCP tool call failed: draw');
  await expect(plugins.machineCallPluginRpc('m', 'p', 'go')).rejects.toThrow('Plugin RPC failed: p.go');
  await expect(plugins.machineSetFeatureFlag('m', 'live', true)).rejects.toThrow(
    'The setting could not be saved.',
  );
  expect(await work.machineGetRunLogs('m', 'r')).toBe(
    'The logs could not be fetched: An unknown error occurred',
  );
});
