import { expect, test } from 'vitest';
import { HostPluginSchema } from '@/sync/hostPlugins/hostPlugin';
import { getStarterSuggestionPluginSetupIssue, pluginSetupPrimaryAction } from './pluginSetup';
import { composerActionsFromHostPlugins, mergeStarterSuggestions } from './starterSuggestions';

const task = { id: 't', title: 'T', description: 'D', icon: 'mail-outline', prompt: 'P' };
const always = { ...task, id: 'always', starterWhenUnavailable: true };
const plugin = (id: string, fields: object = {}) =>
  HostPluginSchema.parse({
    id,
    name: id,
    color: '#111111',
    enabled: false,
    recommendations: [task, always],
    ...fields,
  });

test('a plugin that is not ready is suggested only if it requests that and has no other suggestions', () => {
  const plugins = [
    plugin('off'),
    plugin('covered'),
    plugin('on', { enabled: true, recommendations: [task] }),
    plugin('foreign', { supported: false }),
  ];
  const inbox = [
    { ...task, pluginId: 'covered' },
    { ...task, id: 'u', pluginId: '' },
  ];
  const offered = mergeStarterSuggestions(plugins, inbox);
  expect(offered.map(({ id }) => id)).toEqual([
    'plugin-inbox:covered:t',
    'plugin-inbox:plugin:u',
    'on:t',
    'off:always',
    'mail-triage',
    'file-review',
  ]);
  expect(offered[1]).toMatchObject({ color: '#00B96B', autoSubmit: true });
});

test('lists the actions of enabled plugins that open a URL', () => {
  const action = (id: string, type: string, url: string) => ({ id, title: id, event: { type, url } });
  const composerActions = [
    action('a', 'OpenURL', 'https://a.test'),
    action('b', 'openUrl', ' '),
    action('c', 'run', 'x'),
  ];
  const plugins = [plugin('on', { enabled: true, composerActions }), plugin('off', { composerActions })];
  expect(composerActionsFromHostPlugins(plugins)).toMatchObject([{ id: 'a', pluginId: 'on' }]);
});

const auth = { command: 'p login' };
const waiting = { enabled: true, status: 'needs_config' };

test.each([
  ['nothing', { enabled: true }, null],
  ['to be installed', { package: {}, installed: false, enabled: true }, 'Install p on'],
  ['to be turned on', { auth }, 'p is turned off'],
  ['to be connected', { ...waiting, externalCli: { authCommand: 'p login' } }, '“p login”'],
  ['to be set up', waiting, 'p still has'],
])('a plugin needs %s', (_what, fields, message) => {
  const issue = getStarterSuggestionPluginSetupIssue({ pluginId: 'p' }, [plugin('p', fields)]);
  expect(issue?.message ?? null).toEqual(message && expect.stringContaining(message));
});

test('a built-in plugin that a machine lacks is reported, an unknown one is not', () => {
  const issueOf = (pluginId?: string) => getStarterSuggestionPluginSetupIssue({ pluginId }, []);
  expect(issueOf('norvo.memory')?.message).toContain('is not installed');
  expect([issueOf('gone'), issueOf()]).toEqual([null, null]);
});

test.each([
  [{ package: {} }, { isInstalled: false }, 'install'],
  [{}, { isInstalled: false }, 'unavailable'],
  [{ auth }, { isEnabled: false }, 'enable'],
  [{ auth }, {}, 'connect'],
  [{ auth: { ...auth, mode: 'agent' } }, {}, 'connect-guided'],
  [{ auth }, { auth: 'connected' as const }, 'continue'],
  [{}, {}, 'continue'],
])('the setup of %o in the state %o goes on with “%s”', (fields, change, step) => {
  const state = { isInstalled: true, isEnabled: true, auth: 'unknown' as const, ...change };
  expect(pluginSetupPrimaryAction(plugin('p', fields), state)).toBe(step);
});
