/*
 * Builds small catalogues from hand-made sources and checks the finished rows: their order, state
 * and badges, and what the selections for categories, recommendations and search take from them.
 * The helpers fill in whatever a case doesn't care about, and use the id as the name so that the
 * expected order can be read off the ids. `build` starts from an input without any rows, so a case
 * names just the kinds that it needs.
 */
import { expect, test } from 'vitest';
import {
  abilityBadges,
  buildConnectorEntries,
  type ConnectorEntriesInput,
  type ConnectorEntry,
} from './connectorEntries';
import {
  availableEntries,
  connectedCount,
  filterByCategory,
  recommendedEntries,
  searchEntries,
  visibleCategories,
} from './connectorSelections';

const NOTHING: ConnectorEntriesInput = {
  instances: [],
  templates: [],
  mcp: [],
  deviceConnectorsSupported: true,
  devices: [],
  directory: [],
};
const look = { description: '', icon: {} };
const build = (input: Partial<ConnectorEntriesInput>) => buildConnectorEntries({ ...NOTHING, ...input });
const idsOf = (entries: readonly ConnectorEntry[]) => entries.map(({ id }) => id);

const instance = (sourceId: string, health: 'ok' | 'paused' | 'attention' | 'unmounted') => ({
  ...look,
  sourceId,
  name: sourceId,
  typeLabel: 'Chat connector',
  health,
  canUse: false,
});
const template = (templateId: string, fields = {}) => ({
  ...look,
  pluginId: 'p',
  templateId,
  name: templateId,
  canUse: true,
  ...fields,
});
const server = (serverId: string, enabled: boolean, status = 'connected') => ({
  serverId,
  name: serverId,
  typeLabel: 'MCP connector',
  enabled,
  status,
});
const listed = (id: string, verified = false) => ({ id, name: id, description: '', verified });
/**
 * Without a state the grant is null, as for a capability that nobody has been asked about; such a
 * device comes out as available.
 */
const device = (capability: 'calendar' | 'health' | 'home', state?: string) => ({
  ...look,
  capability,
  name: capability,
  typeLabel: 'iPhone connector',
  grant: state ? { state } : null,
});

test('all kinds stand in one order: by state, then tried ones, category, name and id', () => {
  const entries = build({
    instances: [instance('ok', 'ok'), instance('lost', 'unmounted'), instance('still', 'paused')],
    templates: [template('b', { category: 'dev' }), template('a', { category: 'no category' })],
    staticSources: [{ ...look, pluginId: 'p', sourceId: 'board', name: 'a', canUse: false }],
    mcp: [server('off', false), server('broken', true, 'error'), server('on', true)],
    devices: [device('calendar', 'granted'), device('health', 'unsupported'), device('home')],
    subscriptions: [{ ...look, pluginId: 'p', vendor: 'v', name: 'v', state: 'available' }],
    directory: [listed('china:new'), listed('docker:tried', true), listed('china:there')],
    installedDirectoryIds: new Set(['china:there']),
  });
  // Among the available rows, the iPhone and productivity categories lead. `static:board` and
  // `template:p:a` are both named "a" in communication, the latter because its category is
  // unknown, so their ids decide. `directory:china:new` follows `mcp:off` although both are in
  // "other", because it is untried. `china:there` is installed and has no row.
  expect(idsOf(entries)).toEqual([
    'instance:lost',
    'mcp:broken',
    'device:iphone:calendar',
    'instance:ok',
    'mcp:on',
    'instance:still',
    'device:iphone:home',
    'subscription:v',
    'static:board',
    'template:p:a',
    'template:p:b',
    'directory:docker:tried',
    'mcp:off',
    'directory:china:new',
    'device:iphone:health',
  ]);
  expect(entries[0]).toMatchObject({ state: 'attention', unmounted: true, tier: 'instance' });
  expect(entries.map((entry) => abilityBadges(entry).join()).slice(0, 2)).toEqual(['receive', 'use']);
  // Two rows need attention, three are connected and one is paused. `mcp:off` has the tier of an
  // instance, too, but is merely available; counting it would give seven.
  expect(connectedCount(entries)).toBe(6);
  // "data" and "life" have no rows here and are left out.
  expect(visibleCategories(entries)).toEqual(['iphone', 'productivity', 'communication', 'dev', 'other']);
  expect(idsOf(filterByCategory(entries, 'dev'))).toEqual(['template:p:b']);
  expect(build({ deviceConnectorsSupported: false, devices: [device('home')] })).toEqual([]);
});

test('at most six are recommended, and none of them is listed again', () => {
  const entries = build({
    templates: ['a', 'b', 'c', 'd', 'e', 'f', 'g'].map((id) => template(id, { recommended: true })),
    devices: [device('home'), device('health', 'unsupported')],
  });
  const recommended = idsOf(recommendedEntries(entries));
  expect(recommended).toHaveLength(6);
  expect(recommended[0]).toBe('device:iphone:home');
  // Eight rows are recommended, and the iPhone category puts `home` first, so a to e fill the
  // other five places. The two left over return to the available list, with `health`, which isn't
  // recommended because it is unsupported.
  expect(idsOf(availableEntries(entries))).toEqual(['template:p:f', 'template:p:g', 'device:iphone:health']);
});

// "messages" finds both rows through the label that the callback gives their category, whereas the
// bare key "communication" finds nothing. "chat connector" is the type label of the instance; the
// template has none.
test.each([
  ['  ', 2],
  ['MAIL', 1],
  ['chat connector', 1],
  ['messages', 2],
  ['communication', 0],
])('a search for "%s" finds %i', (query, count) => {
  const entries = build({ instances: [instance('x', 'ok')], templates: [template('Mail')] });
  expect(searchEntries(entries, query, () => 'Messages')).toHaveLength(count);
});
