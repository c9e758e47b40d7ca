/*
 * Runs links through `redirectSystemPath` in two tables: those it rewrites or stops, where an
 * empty string means that nothing opens, and those it must return unchanged. The last test turns
 * on developer mode in the saved settings, which opens the pages that the first table expects to
 * be closed.
 */
import { expect, onTestFinished, test } from 'vitest';
import { appLinkToRoutePath } from '@/components/navigation/appLinks';
import { loadLocalSettings, saveLocalSettings } from '@/sync/settings/persistence';
import { redirectSystemPath } from './systemLinks';

const UUID = '0a1b2c3d-0000-4000-8000-00000000000f';

// Parameters are dropped or checked on the way: `a%26machineId%3Dm` decodes to `a&machineId=m`,
// which isn't accepted as a session, so '/' remains. The developer page is also spelled with an
// escaped path and with a user's name.
test.each([
  ['norvo://auth/callback/?code=1', ''],
  ['wx0123456789abcdef://oauth?code=1', ''],
  ['https://app.example/app/wechat/oauth', ''],
  ['pellu://interact?v=1&machine=m&request=r', '/interact?machine=m&request=r'],
  ['norvo://interact?v=2&machine=m&request=r', '/interact'],
  [`pellu://share?id=${UUID}&ask=1`, `/share?id=${UUID}`],
  ['norvo://share?id=../x', '/share'],
  [`norvo:///share?id=${UUID}&ask=1`, `/share?id=${UUID}`],
  ['https://app.example/share?ask=1', '/share'],
  ['norvo://quick-ask/open?session=a_1', '/?session=a_1'],
  ['norvo://quick-ask/open?session=a%26machineId%3Dm', '/'],
  [`norvo://quick-ask?id=${UUID.toUpperCase()}`, `/quick-ask?id=${UUID}`],
  [`norvo://quick-ask?id=${UUID.slice(9)}`, '/quick-ask'],
  ['norvo://dev/inline-ui?md=YQ', ''],
  ['pellu:///(app)/x/%2E./d%65v', ''],
  ['norvo://someone@dev/inline-ui?md=YQ', ''],
  ['https://app.example/dev/inline-ui?md=YQ', ''],
  ['norvo://expo-development-client/?url=norvo%3A%2F%2Fdev%2Finline-ui', ''],
])('%s opens "%s"', (path, opened) => expect(redirectSystemPath({ path })).toBe(opened));

// Near misses of the rules above, such as a `wx` scheme with 15 digits instead of 16, or
// `interact` as the host of a web address.
test.each([
  'norvo://auth/other',
  'norvo://session/a',
  'norvo://developers',
  'wx0123456789abcde://oauth',
  'wx0123456789ABCDEF://oauth',
  'http://app.example/app/wechat/oauth',
  'https://interact/?v=1',
  '/session/a',
])('%s is left to the router', (path) => expect(redirectSystemPath({ path })).toBe(path));

test("developer pages open by links on a developer's device", () => {
  const settings = loadLocalSettings();
  // Registered before the settings change, so they are restored even if an expectation fails.
  onTestFinished(() => saveLocalSettings(settings));
  saveLocalSettings({ ...settings, devModeEnabled: true });
  expect(redirectSystemPath({ path: 'norvo://dev/colors' })).toBe('norvo://dev/colors');
  expect(appLinkToRoutePath('norvo://dev/colors')).toBe('/dev/colors');
});
