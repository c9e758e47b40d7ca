/*
 * Checks which control, page and quota the details of a plugin get, and which of its addresses
 * become links. Records go through the schema, so the functions see what they would get from a
 * parsed answer. The table changes the record and the installed version, while the machine's
 * platform and the list of other plugins stay the same.
 */
import { describe, expect, it } from 'vitest';
import { type HostPlugin, HostPluginSchema } from './hostPlugin';
import { pluginDetailModel, pluginInfoRows } from './pluginDetailModel';

/**
 * The fields come last, so a case can override `enabled`. It starts as true because a plugin that
 * is switched off needs setting up, which would hide the `switch` outcome.
 */
const plugin = (fields: Record<string, unknown>): HostPlugin =>
  HostPluginSchema.parse({ id: 'p', enabled: true, ...fields });

const release = (version: string, platform: string) => ({ version, platforms: [{ platform }] });
/**
 * Compared as text, 1.10.0 would sort before 1.9.3, so the update cases also prove that versions
 * are compared by their numbers.
 */
const published = { latestVersion: '1.10.0', releases: [release('1.10.0', 'linux-x64')] };

describe('the control at the head', () => {
  // It has a package but isn't installed, so a plugin that depends on it needs setting up. The id
  // `unknown` is in no list and so doesn't count as missing.
  const missing = plugin({ id: 'missing', package: published });
  it.each<[string, Record<string, unknown>, string | undefined, object]>([
    [
      'tells that nothing can be done',
      { supported: false, package: published },
      undefined,
      { kind: 'unsupported' },
    ],
    ['installs', { package: published }, undefined, { kind: 'install', update: null }],
    [
      'updates, also what is switched off',
      { package: published, enabled: false },
      '1.9.3',
      { kind: 'install', update: { version: '1.10.0', platform: 'linux-x64' } },
    ],
    [
      'updates where no archive fits the machine',
      { package: { ...published, releases: [release('1.10.0', 'windows-x64')] } },
      '1.9.3',
      { kind: 'install', update: { version: '1.10.0', platform: null } },
    ],
    [
      'updates without knowing the releases',
      { package: { latestVersion: '1.10.0' } },
      '1.9.3',
      { kind: 'install', update: { version: '1.10.0' } },
    ],
    ['turns on what is installed', { package: published, enabled: false }, '1.10.0', { kind: 'set-up' }],
    ['installs what the plugin needs', { dependencies: ['missing'] }, '1.0', { kind: 'set-up' }],
    [
      'does not wait for a plugin that nobody knows',
      { dependencies: ['unknown'] },
      '1.0',
      { kind: 'switch' },
    ],
  ])('%s', (_name, fields, installedVersion, control) => {
    const model = pluginDetailModel(plugin(fields), installedVersion, {
      allPlugins: [missing],
      targetPlatform: 'linux-x64',
    });
    // `toEqual` tells a null platform from an absent one: null when releases are known but none
    // fits, absent when there are no releases to choose from.
    expect(model.control).toEqual(control);
  });
});

it('a plugin with a page of its own shows its quota there', () => {
  const fields = { quota: { vendor: 'codex' } };
  // The page without the slot stands first, so the test fails if the first page is taken instead
  // of the one for the details.
  const pages = [{ id: 'other' }, { id: 'own', slot: 'plugin-detail' }];
  const state = { allPlugins: [], targetPlatform: undefined };
  expect(pluginDetailModel(plugin(fields), '1', state)).toMatchObject({ quotaVendor: 'codex' });
  expect(pluginDetailModel(plugin({ ...fields, pages }), '1', state)).toMatchObject({
    page: { id: 'own' },
    quotaVendor: undefined,
  });
});

it('links only to web addresses: the desktop would start a program', () => {
  const rows = pluginInfoRows(
    plugin({ website: 'HTTPS://p.example', privacyUrl: 'file:///bin/sh', termsUrl: '/bin/sh' }),
    undefined,
  );
  // Rows without a value are dropped, which leaves these three in their fixed order. The capitals
  // in the first show that the scheme is matched in any case.
  expect(rows.map(({ value, isLink }) => [value, isLink])).toEqual([
    ['HTTPS://p.example', true],
    ['file:///bin/sh', false],
    ['/bin/sh', false],
  ]);
});
