// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { setServerUrl } from '@/sync/server/serverConfig';
import {
  consumeWebOAuthAttempt,
  rememberWebOAuthAttempt,
  startWebOAuth,
  verifyWebOAuthCallback,
} from './webOAuth';
import { safeWebReturnTo } from './webPaths';

vi.hoisted(() => vi.stubEnv('NORVO_PELLU_SERVER_URL', 'https://one.test'));

test('an attempt is stored with the page where it began, can be read once, and ends when the user comes back through the history', async () => {
  history.replaceState(null, '', '/session/7?tab=files#end');
  const leave = vi.spyOn(location, 'assign').mockImplementation(() => {});
  const attempt = startWebOAuth('state', 'https://one.test/oauth/authorize');
  expect(leave).toHaveBeenCalledWith('https://one.test/oauth/authorize');
  expect(consumeWebOAuthAttempt()).toEqual({ state: 'state', returnTo: '/session/7?tab=files#end' });
  expect(consumeWebOAuthAttempt()).toEqual({ state: null, returnTo: '/' });

  dispatchEvent(Object.assign(new Event('pageshow'), { persisted: true }));
  await expect(attempt).rejects.toMatchObject({ key: 'loginCancelled' });
});

test('an attempt is lost once another server is chosen, which would receive the code', () => {
  rememberWebOAuthAttempt('state', '/');
  setServerUrl('https://two.test');
  expect(consumeWebOAuthAttempt().state).toBeNull();
});

test.each([
  [{ code: 'c', state: 's', error: 'no' }, 's', 'denied'],
  [{ state: 's' }, null, 'noCode'],
  [{ code: 'c', state: '' }, '', 'lostState'],
  [{ code: 'c' }, 's', 'securityFailed'],
  [{ code: 'c', state: 'S' }, 's', 'securityFailed'],
])('the callback %j to the attempt %j is refused as %s', (params, stored, key) => {
  expect(verifyWebOAuthCallback(params, stored)).toMatchObject({ kind: 'error', error: { key } });
});

test.each([
  'https://evil.test',
  '//evil.test',
  '/%2Fevil.test',
  '/\\evil.test',
  '/%5Cevil.test',
  '/\t/evil.test',
  '/a?b c',
  '/%E0',
  '/oauth/callback',
  '/oauth/callback?code=c',
  '/oauth/callback/#',
  '',
])('nobody is sent back to %j', (path) => {
  expect(safeWebReturnTo(path)).toBe('/');
});

test.each([
  ['/oauth/callbacks?q=a%20b', '', '/oauth/callbacks?q=a%20b'],
  ['/app/inbox', '/app', '/inbox'],
  ['/app?a=1', '/app', '/?a=1'],
  ['/apple', '/app', '/'],
  ['/app//evil.test', '/app', '/'],
])('%s under the base "%s" is the route %s', (path, base, route) => {
  expect(safeWebReturnTo(path, base)).toBe(route);
});
