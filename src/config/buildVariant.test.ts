import { afterEach, expect, test, vi } from 'vitest';

afterEach(() => {
  vi.unstubAllEnvs();
  vi.doUnmock('@/platform/runningApp');
});

async function loadBuild(variant: string, platform = 'web') {
  vi.resetModules();
  vi.stubEnv('NORVO_BUILD_VARIANT', variant);
  vi.doMock('@/platform/runningApp', () => ({ platformName: () => platform }));
  const { buildVariant } = await import('./buildVariant');
  const { currentEdition, currentEditionNetwork } = await import('./editions');
  const { PRODUCT_NAME, SHORT_NAME } = await import('./branding');
  return [
    buildVariant.id,
    currentEdition.id,
    currentEditionNetwork.telemetryEnabled,
    PRODUCT_NAME,
    SHORT_NAME,
  ];
}

test.each([
  ['', ['standard', 'standard', true, 'NorvoHost', 'Norvo']],
  [' Standard ', ['standard', 'standard', true, 'NorvoHost', 'Norvo']],
  ['constructor', ['standard', 'standard', true, 'NorvoHost', 'Norvo']],
  ['global', ['global', 'global', true, 'NorvoHost', 'Norvo']],
  [' GRELL ', ['tulv', 'tulv', false, 'Tulv', 'Tulv']],
  ['orlet', ['orlet', 'orlet', true, 'Norvo Orlet', 'Orlet']],
  ['vessu', ['vessu', 'vessu', false, 'Norvo Vessu', 'Norvo']],
])('the build variable "%s" selects its variant, edition, network and branding', async (variant, rows) => {
  expect(await loadBuild(variant)).toEqual(rows);
});

test('an iOS build carries the name under which the store lists it', async () => {
  expect(await loadBuild('', 'ios')).toContain('Sorvi智能体');
  expect((await loadBuild('global', 'ios'))[3]).toBe('Norvo');
  expect((await loadBuild('global', 'android'))[3]).toBe('NorvoHost');
});
