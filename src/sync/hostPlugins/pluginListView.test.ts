/*
 * Checks how plugins are put under categories, ordered into sections, searched, filtered by origin
 * and hidden. The sections are reduced to ids, so that a failure shows the order and nothing else.
 * Category names are written out as they are shown, not taken from the code under test.
 */
import { expect, test } from 'vitest';
import { HostPluginSchema } from './hostPlugin';
import {
  canonicalPluginCategory,
  isHostPluginVisibleOnClient,
  pluginListSections,
  pluginOriginFilters,
} from './pluginListView';

/**
 * The id doubles as the name, so a search by name can be checked through the ids that it finds.
 */
const plugin = (id: string, fields: object = {}) => HostPluginSchema.parse({ id, name: id, ...fields });
const ALL = { query: '', origin: 'all' } as const;

test.each([
  ['Models', '订阅额度'],
  [' model ', '订阅额度'],
  ['IM', '办公协作'],
  ['constructor', 'constructor'],
  ['Finance', 'Finance'],
  [' ', '其他'],
  [undefined, '其他'],
])('the category %j is shown as %j', (category, canonical) => {
  // Aliases are looked up trimmed and in lower case. `constructor` must come back unchanged: a
  // plain object in place of the map would find an inherited member under that name.
  expect(canonicalPluginCategory(plugin('p', { category }))).toBe(canonical);
});

test('featured plugins come first, then known categories, unknown ones and the rest', () => {
  // Travel stands before Finance here, so only sorting puts them right. `memory` and `记忆` must end
  // in one section, and `star` must leave its category for the featured ones.
  const plugins = [
    plugin('rest'),
    plugin('travel', { category: 'Travel' }),
    plugin('finance', { category: 'Finance' }),
    plugin('memory', { category: 'memory' }),
    plugin('star', { category: 'memory', featured: true }),
    plugin('model', { category: 'models' }),
    plugin('wiki', { category: '记忆' }),
  ];
  const order = pluginListSections(plugins, ALL).map(({ category, plugins: members }) => [
    category,
    ...members.map(({ id }) => id),
  ]);
  expect(order).toEqual([
    [null, 'star'],
    ['订阅额度', 'model'],
    ['记忆', 'memory', 'wiki'],
    ['Finance', 'finance'],
    ['Travel', 'travel'],
    ['其他', 'rest'],
  ]);
});

test('a search looks at names and descriptions, within the chosen origin', () => {
  const plugins = [
    plugin('Notes', { origin: 'store' }),
    plugin('other', { description: 'Keeps NOTES', origin: 'user' }),
    plugin('agent-secrets', { origin: 'user' }),
  ];
  const found = (filter: Parameters<typeof pluginListSections>[1]) =>
    pluginListSections(plugins, filter).flatMap((section) => section.plugins.map(({ id }) => id));
  expect(found({ query: ' notes ', origin: 'all' })).toEqual(['Notes', 'other']);
  expect(found({ query: 'notes', origin: 'user' })).toEqual(['other']);
  // The app brings it along, whatever its record says.
  expect(found({ query: '', origin: 'builtin' })).toEqual(['agent-secrets']);
  // Without the first plugin no `store` is left. `builtin` comes before `user` although the list
  // has them the other way round: the order of the filters is fixed.
  expect(pluginOriginFilters(plugins.slice(1))).toEqual(['all', 'builtin', 'user']);
});

test('a plugin that only serves phones is hidden while they offer nothing', () => {
  const surfaces = [['deviceTools'], ['deviceTools', 'prompt'], []];
  // The outcome false holds only while `DEVICE_CONNECTORS_AVAILABLE` is false. The empty list
  // guards the check of its length, since `every` is true for an empty array.
  expect(surfaces.map((names) => isHostPluginVisibleOnClient(plugin('p', { surfaces: names })))).toEqual([
    false,
    true,
    true,
  ]);
});
