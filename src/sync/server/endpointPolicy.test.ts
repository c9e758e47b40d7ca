/*
 * Checks which server addresses are accepted, how they are normalized and which hosts count as
 * private. The validation table runs once per edition, since plain HTTP to a host that isn't
 * loopback depends on it.
 */
import { afterEach, describe, expect, test, vi } from 'vitest';
import { isPrivateNetworkHost, normalizeServerEndpoint } from './endpointPolicy';

afterEach(() => {
  vi.unstubAllEnvs();
});

const INVALID = 'Invalid server URL';
const PATH = 'Server URL must not contain a path';
const HTTPS_ONLY = 'Server URL must use HTTPS; HTTP is allowed only for loopback development';

describe.each([
  ['standard', HTTPS_ONLY],
  ['tulv', undefined],
])('in the %s edition', (variant, plainHttpError) => {
  test.each([
    ['https://host.test', undefined],
    [' https://host.test:8443/ ', undefined],
    ['http://localhost:8080', undefined],
    ['http://[::1]:8080', undefined],
    ['http://192.168.1.5', plainHttpError],
    ['https://host.test/a/b', PATH],
    ['https://host.test///', PATH],
    ['', INVALID],
    ['host.test', INVALID],
    ['ftp://host.test', INVALID],
    ['https://user@host.test', INVALID],
    ['https://host.test?', INVALID],
    ['https://host.test#', INVALID],
    ['https://host.test/?q=1', INVALID],
    ['https:host.test', INVALID],
    ['https:\\\\host.test', INVALID],
    ['https://host.test\n.evil.test', INVALID],
    ['https://some.invalid', INVALID],
  ])('%j is judged: %s', async (url, error) => {
    // The variant has to be set and the module cache emptied before the import, so that the
    // modules are evaluated anew under it.
    vi.stubEnv('NORVO_BUILD_VARIANT', variant);
    vi.resetModules();
    const { validateServerUrl } = await import('./endpointPolicy');
    expect(validateServerUrl(url)).toEqual(error ? { valid: false, error } : { valid: true });
  });
});

test('an endpoint stays as typed, without its trailing slashes, and may carry a path', () => {
  // The capitals show that the typed text is returned: a parsed URL would have its scheme and host
  // in lower case.
  expect(normalizeServerEndpoint(' HTTPS://Host.test/API// ')).toBe('HTTPS://Host.test/API');
});

// Several hosts sit at the edge of a range: 172.31 is inside and 172.32 outside, 100.64 inside and
// 100.128 outside. fd::1 fails because the first group needs four hex digits.
test.each([
  [
    true,
    ['localhost', '[::1]', 'FD12::1', '[fe80::1]', '10.0.0.1', '172.31.0.1', '192.168.0.1', '100.64.0.1'],
  ],
  [true, ['169.254.1.1', 'nas', 'nas.local', 'box.home.arpa']],
  [false, ['', '2001:db8::1', 'fd::1', '172.32.0.1', '100.128.0.1', '10.0.0.256', '8.8.8.8', 'host.test']],
])('private network: %s for %j', (expected, hosts) => {
  for (const host of hosts) expect([host, isPrivateNetworkHost(host)]).toEqual([host, expected]);
});
