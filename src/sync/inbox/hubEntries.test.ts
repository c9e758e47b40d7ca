import { expect, onTestFinished, test } from 'vitest';
import { buildVariant } from '@/config/buildVariant';
import { type HostPlugin, HostPluginSchema } from '../hostPlugins/hostPlugin';
import type { ConnectorDirectory } from './connectorDirectory';
import type { ConnectorCategory, ConnectorEntry } from './connectorEntries';
import { type HubData, hubEntries } from './hubEntries';
import { hubGroups } from './hubGroups';
import { instanceDetailModel } from './instanceDetailModel';
import {
  expandStaticPluginSources,
  isPluginInstalled,
  staticSourceRuntimeState,
} from './staticPluginSources';

const plugin = (fields: object): HostPlugin => HostPluginSchema.parse({ id: 'p', name: 'Post', ...fields });
const NOTHING: HubData = {
  templates: [],
  subscriptions: [],
  sourceStatuses: [],
  sourceSessions: [],
  mcpServers: [],
  hostPlugins: [],
  subscriptionStatuses: new Map(),
};
const directoryOf = (...ids: string[]): ConnectorDirectory => ({
  sources: [],
  entries: ids.map((id) => ({
    id,
    name: id,
    description: '',
    category: '',
    source: '',
    sourceRef: '',
    homepage: '',
    transport: '',
    remoteUrl: null,
    iconUrl: '',
    secrets: [],
    official: false,
    verified: false,
    sourceDescription: '',
  })),
});
const entriesOf = (data: Partial<HubData>, directory?: ConnectorDirectory) =>
  hubEntries({ ...NOTHING, ...data }, { directory, grants: [], takesDeviceConnectors: true });
const receiving = (source: string) => ({ source, state: 'receiving' });

test.each<[object, object[]]>([
  [{}, []],
  [{ messageSources: [{ id: 'a', instantiation: 'account' }] }, []],
  [
    {
      messageSources: [{ id: 'a', name: 'A', connectSkill: 's' }, { id: 'b' }],
      externalCli: { connectSkill: 'cli', streamCommand: 'listen' },
    },
    [
      { sourceId: 'a', displayName: 'A', connectSkill: 's' },
      { sourceId: 'b', displayName: 'b', connectSkill: 'cli' },
    ],
  ],
  [
    {
      messageSources: [{ id: 'a', instantiation: 'account' }],
      externalCli: { unreadCommand: 'unread' },
      category: 'life',
    },
    [{ sourceId: 'p', displayName: 'Post', connectSkill: 'p', category: 'life' }],
  ],
])('the plugin %o declares %o', (fields, sources) => {
  expect(expandStaticPluginSources(plugin(fields))).toMatchObject(sources);
});

test.each<[object, string | undefined, string]>([
  [{ installed: false, installedVersion: '1' }, 'receiving', 'not-installed'],
  [{ package: { releases: [] } }, 'receiving', 'not-installed'],
  [{ package: { releases: [] }, installedVersion: '1' }, 'receiving', 'listening'],
  [{ enabled: false }, 'receiving', 'not-enabled'],
  [{}, 'unavailable', 'not-enabled'],
  [{}, 'paused', 'stopped'],
  [{}, undefined, 'not-connected'],
])('a source of the plugin %o that is %s counts as %s', (fields, state, expected) => {
  expect(staticSourceRuntimeState(plugin(fields), state)).toBe(expected);
  expect(isPluginInstalled(plugin(fields))).toBe(expected !== 'not-installed');
});

test('a source is listed once, with what is known of it', () => {
  const board = plugin({
    id: 'board',
    messageSources: [{ id: 'news' }, { id: 'mail' }, { id: 'idle' }],
    bundledSkills: [{ id: 's' }],
  });
  const entries = entriesOf({
    templates: [
      { templateId: 'email', pluginId: 'p', displayName: 'Email', identityKind: 'account', color: '#111' },
    ],
    subscriptions: [
      { id: 'mail', templateId: 'email', pluginId: 'p' },
      { id: 'chat', kind: 'chat' },
    ],
    sourceStatuses: [receiving('mail'), receiving('news')],
    sourceSessions: [{ source: 'mail', sessionId: 's' }],
    hostPlugins: [plugin({ icon: 'mail-outline' }), board],
  });
  expect(Object.fromEntries(entries.map(({ id, ...entry }) => [id, entry]))).toMatchObject({
    'instance:mail': {
      state: 'connected',
      typeLabel: 'Email connector',
      icon: { color: '#111', icon: 'mail-outline' },
    },
    'instance:chat': { state: 'attention', unmounted: false, typeLabel: 'chat connector' },
    'instance:news': { state: 'attention', unmounted: true, abilities: { use: true } },
    'static:idle': { state: 'available' },
    'template:p:email': { description: 'Connect your Email account' },
  });
  expect(entries).toHaveLength(5);
});

test('a directory entry goes once the machine has its server, and a subscription is an instance once connected', () => {
  const codex = plugin({ id: 'codex', subscription: { vendor: 'openai', oauth: { label: 'Sign in' } } });
  const data = {
    mcpServers: [{ id: '1', name: 'MAPS', enabled: false }],
    hostPlugins: [codex],
  };
  const idsOf = (entries: ConnectorEntry[]) => entries.map(({ id, tier }) => `${tier} ${id}`).sort();
  const directory = directoryOf('china:maps', 'docker:docker', 'docker:atlas');
  for (const entry of directory.entries) if (entry.id === 'docker:atlas') entry.name = 'Maps';
  expect(idsOf(entriesOf(data, directory))).toEqual([
    'definition directory:docker:docker',
    'definition subscription:openai',
    'instance mcp:1',
  ]);
  const connected = { vendor: 'openai', loggedIn: true, granted: true, connected: true };
  const [subscription] = entriesOf({
    hostPlugins: [codex],
    subscriptionStatuses: new Map([['openai', connected]]),
  });
  expect(subscription).toMatchObject({ tier: 'instance', state: 'connected', typeLabel: 'Post connector' });
});

test('no subscription is recommended where the models are locked', () => {
  const hostPlugins = [plugin({ subscription: { vendor: 'openai' } })];
  expect(entriesOf({ hostPlugins })).toMatchObject([{ id: 'subscription:openai', recommended: true }]);
  buildVariant.lockedModelIds = new Set(['only']);
  onTestFinished(() => {
    buildVariant.lockedModelIds = null;
  });
  expect(entriesOf({ hostPlugins })).toEqual([]);
});

const entry = (id: string, fields: Partial<ConnectorEntry> = {}): ConnectorEntry => ({
  id,
  tier: 'definition',
  name: id,
  description: '',
  category: 'data',
  icon: {},
  abilities: { use: true, receive: false },
  state: 'available',
  recommended: false,
  verified: true,
  backing: { kind: 'mcp', serverId: id },
  ...fields,
});

test('the hub shortens a long group until the user shows all or searches', () => {
  const phone = entry('calendar', { category: 'iphone', recommended: true });
  const entries = [phone, ...Array.from({ length: 31 }, (_, index) => entry(`map ${index}`))];
  const view = (query: string, { showsAll = false, category = 'all' as ConnectorCategory | 'all' } = {}) => {
    const options = { query, showsAll, category, categoryLabel: (name: string) => name };
    const { recommended, available, isCut, phoneNote } = hubGroups(entries, options);
    return [recommended.length, available.length, isCut, phoneNote];
  };
  expect(view('')).toEqual([1, 30, true, 'recommended']);
  expect(view('  ')).toEqual([1, 30, true, 'recommended']);
  expect(view('', { showsAll: true })).toEqual([1, 31, false, 'recommended']);
  expect(view('MAP')).toEqual([0, 31, false, undefined]);
  expect(view('calendar')).toEqual([0, 1, false, 'available']);
  expect(view('', { category: 'iphone' })).toEqual([1, 0, false, 'recommended']);
});

test('the details of a source show its account, its next poll and which messages were lost', () => {
  const data: HubData = {
    ...NOTHING,
    subscriptions: [
      { id: 'mail', kind: 'email', account: 'you@x', createdAt: 1_000_000 },
      { id: 'chat', displayName: 'Chat', externalId: 'bot', account: 'you', createdAt: 1_000_001 },
    ],
    sourceStatuses: [
      { ...receiving('mail'), nextPollAt: 100, unboundRejectedEvents: 2 },
      { source: 'chat', state: 'unavailable', nextPollAt: 250, unboundRejectedEvents: 2 },
    ],
    sourceSessions: [{ source: 'chat', sessionId: 's' }],
  };
  expect(instanceDetailModel('mail', data, 160_000)).toMatchObject({
    name: 'mail',
    statusText: 'Not mounted',
    tone: 'warning',
    accountLabel: 'you@x',
    connectedAtLabel: undefined,
    nextPoll: 'Asks for news now',
    rejected: '2 messages not delivered, because it is not mounted · last —',
  });
  expect(instanceDetailModel('chat', data, 160_000)).toMatchObject({
    statusText: 'Not enabled',
    accountLabel: 'bot',
    connectedAtLabel: expect.stringContaining('1970'),
    nextPoll: 'Asks for news in about 2 min',
    rejected: undefined,
  });
  expect(instanceDetailModel('gone', data)).toBeUndefined();
});
