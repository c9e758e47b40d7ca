import { expect, test } from 'vitest';
import { HostPluginSchema } from '../hostPlugins/hostPlugin';
import type { PluginAuthStatus } from '../hostPlugins/machinePlugins';
import type { SourcesData } from './instanceDetailModel';
import { asksForSignIn, findSources, machineSources } from './sourceEntries';

const NOTHING: SourcesData = {
  templates: [],
  subscriptions: [],
  sourceStatuses: [],
  sourceSessions: [],
  hostPlugins: [],
};
const BOARD = { id: 'board', name: 'Board', messageSources: [{ id: 'news', displayName: 'News' }] };
const ASKED = { ...BOARD, externalCli: { statusCommand: 'board status' } };
const plugin = (fields: object) => HostPluginSchema.parse(fields);

test.each<[object, string | undefined, PluginAuthStatus | undefined, string]>([
  [BOARD, undefined, undefined, 'connecting'],
  [ASKED, undefined, undefined, 'checking'],
  [ASKED, undefined, { status: 'unknown' }, 'not-connected'],
  [ASKED, undefined, { status: 'unknown', authenticated: true }, 'connecting'],
  [ASKED, undefined, { status: 'connected' }, 'connecting'],
  [ASKED, 'receiving', undefined, 'listening'],
  [{ ...ASKED, enabled: false }, undefined, { status: 'connected' }, 'not-enabled'],
  [{ ...BOARD, installed: false, origin: 'builtin' }, 'receiving', undefined, 'not-installed'],
])('the source of %o that is %s, with the sign-in %o, is %s', (fields, state, signIn, expected) => {
  const data = {
    ...NOTHING,
    hostPlugins: [plugin(fields)],
    sourceStatuses: state ? [{ source: 'news', state }] : [],
  };
  const { connected, declared } = machineSources(data, new Map(signIn && [['board', signIn]]));
  expect([...declared, ...connected.map((entry) => entry.declared)].map((source) => source?.state)).toEqual([
    expected,
  ]);
  expect(connected.length).toBe(expected === 'connecting' || expected === 'listening' ? 1 : 0);
});

test.each([
  [ASKED, true],
  [BOARD, false],
  [{ ...ASKED, enabled: false }, false],
  [{ ...ASKED, messageSources: [{ id: 'mail', instantiation: 'account' }] }, false],
])('whether the machine is asked for the sign-in of %o: %s', (fields, expected) => {
  expect(asksForSignIn(plugin(fields))).toBe(expected);
});

test('a source is listed once and found by its name, its platform or its id', () => {
  const data = {
    ...NOTHING,
    hostPlugins: [
      plugin({ ...BOARD, messageSources: [{ id: 'work' }, { id: 'news', displayName: 'News' }] }),
    ],
    templates: [
      { templateId: 'sms', displayName: 'Texts', pluginId: 'post' },
      { templateId: 'mail', displayName: 'Letters', pluginId: 'post', displayOrder: 1 },
    ],
    subscriptions: [{ id: 'work', displayName: 'Office', pluginId: 'post', templateId: 'mail' }],
    sourceStatuses: ['work', 'news'].map((source) => ({ source, state: 'receiving' })),
    sourceSessions: [{ source: 'work', sessionId: 's' }],
  };
  const sources = machineSources(data, new Map());
  expect(sources.connected).toMatchObject([
    {
      sourceId: 'work',
      name: 'Office',
      typeLabel: 'Letters connector',
      statusText: 'Listening',
      sessionId: 's',
    },
    {
      sourceId: 'news',
      unmounted: true,
      statusText: 'Listening, but not mounted: messages are rejected',
    },
  ]);
  expect(sources.templates.map(({ templateId }) => templateId)).toEqual(['mail', 'sms']);

  const found = (query: string) => {
    const { connected, templates, hasCustom } = findSources(sources, query);
    return [connected.map(({ sourceId }) => sourceId), templates.length, hasCustom];
  };
  expect(found(' ')).toEqual([['work', 'news'], 2, true]);
  expect(found('LETTERS')).toEqual([['work'], 1, false]);
  expect(found('board')).toEqual([['news'], 0, false]);
  expect(found('agent')).toEqual([[], 0, true]);
});
