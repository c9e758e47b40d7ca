/*
 * Pins the kind that each failure text is sorted into, and how that text is gathered along a chain
 * of causes.
 */
import { expect, test } from 'vitest';
import { classifyNetworkFailure, extractErrorText } from './networkDiagnostic';

const CLOUD = 'https://cloud.test';
/**
 * A refusal by ::1 is the server's own here, unless the text also speaks of a proxy. Towards the
 * cloud, a refusal by a loopback address counts as the proxy's.
 */
const HERE = 'http://[::1]:4100';

// Proxy patterns are tried before those for timeouts and lost connections, so "proxyconnect tcp:
// i/o timeout" is a refused proxy although it also reads as a timeout.
test.each([
  ['Request timed out after 15000ms', CLOUD, 'server-timeout'],
  [new DOMException('', 'AbortError'), CLOUD, 'server-timeout'],
  ['请求超时', CLOUD, 'server-timeout'],
  ['proxyconnect tcp: i/o timeout', CLOUD, 'proxy-refused'],
  ['tcp connect error: 127.0.0.1:7890 拒绝', CLOUD, 'proxy-refused'],
  ['connect ECONNREFUSED 127.0.0.1:7890', CLOUD, 'proxy-refused'],
  ['connect ECONNREFUSED ::1:4100', HERE, 'server-network'],
  ['SOCKS: connect ECONNREFUSED 127.0.0.1:7890', HERE, 'proxy-refused'],
  ['connect ECONNREFUSED 10.0.0.7:443', CLOUD, 'server-network'],
  [new Error('no luck', { cause: { code: 'ENOTFOUND' } }), CLOUD, 'server-network'],
  [new TypeError('Load failed'), CLOUD, 'server-network'],
  ['TypeError: failed to fetch', CLOUD, 'server-network'],
  ['Upload failed', CLOUD, 'other'],
  [{ status: 401 }, CLOUD, 'other'],
  [null, CLOUD, 'other'],
])('%s towards %s is %s', (failure, serverUrl, kind) => {
  expect(classifyNetworkFailure(failure, serverUrl)).toBe(kind);
});

test("a failure's text includes its causes, even if they form a circle", () => {
  const error = new Error('fetch failed');
  // The walk visits the error, then this cause, and stops on meeting the error again.
  error.cause = new TypeError('', { cause: error });
  expect(extractErrorText(error)).toBe('fetch failed — TypeError');

  // Without a prototype there is no toString, and the circle defeats JSON, so both usual ways to a
  // text would throw.
  const circular = Object.create(null);
  circular.self = circular;
  expect(extractErrorText(circular)).toBe('[object Object]');
});
