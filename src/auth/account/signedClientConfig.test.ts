/*
 * Tests how a signed client configuration is fetched, checked, staged and committed. Each document
 * is signed with a key pair made for the run, whose public half is put into the environment, and
 * comes back through a stubbed `fetch`. Staging keeps an accepted document between calls;
 * committing passes it to a mocked daemon and then calls `apply`, which stands for the change of
 * server. What is staged therefore has to be gone after a rejection, a change of server or too
 * long a wait.
 */
import { generateKeyPairSync, sign } from 'node:crypto';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { canonicalJson } from '@/config/clientConfigFormat';
import { setServerUrl } from '@/sync/server/serverConfig';
import { renderPresentationError } from './presentationError';
import { commitStagedClientConfig, configRejection, stageClientConfigCandidate } from './signedClientConfig';

const ORIGIN = 'https://own.test';
/**
 * Both the clock's start and the default issue date, so a document is brand new when it is staged.
 */
const NOW = '2030-01-01T00:00:00Z';
const MODEL = { id: 'm', name: 'M', provider: 'p', transport: 'proxy' };
const UNSUPPORTED = 'Unsupported or expired client configuration';
const BAD_SIGNATURE = 'Client configuration signature is invalid';

const host = vi.hoisted(() => ({ inside: true, daemon: vi.fn() }));
vi.mock('@/rpc/client', () => ({ rpcCall: host.daemon }));
vi.mock('@/platform/desktopHost', () => ({
  insideDesktopHost: () => host.inside,
  invokeDesktopHost: async () => null,
}));

const { publicKey, privateKey } = generateKeyPairSync('ed25519');
const send = vi.fn<typeof fetch>();
const apply = vi.fn();

/**
 * The fields are merged before signing, so a document with a bad date or model still has a valid
 * signature and is refused for its content alone.
 */
function envelopeOf(fields: object = {}) {
  const payload = { schemaVersion: 1, issuedAt: NOW, audience: ORIGIN, ...fields };
  // Ed25519 does its own hashing, so no digest is named. The signature covers the canonical text
  // of the payload, not the text that is sent.
  const signature = sign(null, Buffer.from(canonicalJson(payload)), privateKey).toString('base64');
  return { algorithm: 'Ed25519', keyId: 'k', signature, payload };
}

/**
 * The document is sent with indentation, so its raw text differs from what was signed. A ready
 * `Response` goes out as it is.
 */
function stage(document: unknown, serverUrl = ORIGIN) {
  send.mockResolvedValue(
    document instanceof Response ? document : new Response(JSON.stringify(document, null, 2)),
  );
  return stageClientConfigCandidate(serverUrl);
}

beforeEach(() => {
  // The reset also removes what the daemon mock answers, which is why its success is set again
  // below.
  vi.resetAllMocks();
  // Only the date is faked. Timers stay real, so nothing that waits for one has to be advanced by
  // hand.
  vi.useFakeTimers({ now: new Date(NOW), toFake: ['Date'] });
  vi.stubGlobal('fetch', send);
  vi.stubEnv(
    'NORVO_CLIENT_CONFIG_PUBLIC_KEY',
    publicKey.export({ type: 'spki', format: 'der' }).subarray(-32).toString('base64'),
  );
  host.inside = true;
  host.daemon.mockResolvedValue({ success: true });
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllEnvs();
  vi.unstubAllGlobals();
});

test('a signed document reaches the daemon whole, and only then is the server changed', async () => {
  // `JSON.parse` makes "__proto__" an ordinary property, where an object literal would set the
  // prototype. The spreads keep it as one, so it is signed and has to reach the daemon.
  const unknownFields = JSON.parse('{"__proto__":{"a":1},"motto":"é"}');
  const fields = { models: [MODEL], marketplaces: { a: `${ORIGIN}/a` }, ...unknownFields };
  const envelope = { ...envelopeOf(fields), note: 'unsigned' };
  // Spaces, capitals and the default port disappear: the request goes to the plain origin.
  await stage(envelope, ' HTTPS://Own.Test:443/ ');
  expect(send.mock.calls[0]?.[0]).toBe(`${ORIGIN}/public/client-config`);

  // Exactly 300,000 ms is still in time; one more is too late, as a later test shows.
  vi.advanceTimersByTime(300_000);
  expect(await commitStagedClientConfig(ORIGIN, apply)).toBe(true);
  // Compared as text, so the order of the keys and the "__proto__" property count too. The
  // unsigned note is passed on with the rest.
  expect(JSON.stringify(host.daemon.mock.calls)).toBe(
    JSON.stringify([['apply-server-market-defaults', { origin: ORIGIN, envelope }, 'local']]),
  );
  expect(apply).toHaveBeenCalledAfter(host.daemon);
});

test.each<[string, unknown, string]>([
  ['a failure status', new Response('', { status: 500 }), 'Client configuration returned HTTP 500'],
  ['no JSON', new Response('<html>'), 'The server configuration is not valid JSON'],
  ['another algorithm', { ...envelopeOf(), algorithm: 'none' }, 'Malformed signed'],
  [
    'endless depth',
    new Response(
      JSON.stringify(envelopeOf({ deep: 0 })).replace(':0}', `:${'['.repeat(1e5)}${']'.repeat(1e5)}}`),
    ),
    'Malformed signed',
  ],
  ['another audience', envelopeOf({ audience: 'https://Own.test' }), UNSUPPORTED],
  ['a date that only some engines read', envelopeOf({ issuedAt: 'March 7' }), UNSUPPORTED],
  ['an end at this moment', envelopeOf({ expiresAt: NOW }), UNSUPPORTED],
  ['marketplaces in a list', envelopeOf({ marketplaces: [] }), UNSUPPORTED],
  ['a marketplace on another port', envelopeOf({ marketplaces: { a: `${ORIGIN}:8443` } }), 'same-origin'],
  ...[
    { apiKey: 'k' },
    { transport: 'direct' },
    { name: ' ' },
    { contextWindowTokens: 1.5 },
    { maxOutputTokens: 2 ** 32 },
  ].map((field): [string, unknown, string] => [
    JSON.stringify(field),
    envelopeOf({ models: [{ ...MODEL, ...field }] }),
    'model catalog',
  ]),
  ['a changed value', { ...envelopeOf(), payload: envelopeOf({ models: [] }).payload }, BAD_SIGNATURE],
  ['a signature that is no Base64', { ...envelopeOf(), signature: '!' }, BAD_SIGNATURE],
])('a document with %s is rejected, and nothing stays staged', async (_, document, reason) => {
  // A good document is staged first, so the commit at the end would reach the daemon if the
  // rejection had left it in place.
  await stage(envelopeOf());
  const failure = await stage(document).catch((error: unknown) => error);
  // A failure that doesn't count as a rejection gives null here, and then the expected reason
  // isn't found.
  expect(renderPresentationError(configRejection(failure) ?? '')).toContain(reason);
  await commitStagedClientConfig(ORIGIN);
  expect(host.daemon).not.toHaveBeenCalled();
});

test('an address that is no origin gets no request, and an unreachable server has rejected nothing', async () => {
  await expect(stageClientConfigCandidate(`${ORIGIN}/path`)).rejects.toThrow('must be an origin');
  await expect(stageClientConfigCandidate('http://own.test')).rejects.toThrow('must use HTTPS');
  // Both addresses are refused before anything is sent.
  expect(send).not.toHaveBeenCalled();

  send.mockRejectedValue(new Error('fetch failed'));
  const failure = await stageClientConfigCandidate(ORIGIN).catch((error: Error) => error);
  expect(failure?.message).toBe('Unable to reach client configuration endpoint: fetch failed');
  // A lost connection says nothing about the document, so it isn't reported as a rejection.
  expect(configRejection(failure)).toBeNull();
});

test('a build without a key refuses every document, and takes a server that publishes none', async () => {
  vi.stubEnv('NORVO_CLIENT_CONFIG_PUBLIC_KEY', '');
  await expect(stage(envelopeOf())).rejects.toThrow('not baked into this build');
  // Status 204 means that the server publishes no configuration. No signature has to be checked,
  // so the missing key doesn't matter. `Response` allows no body with this status.
  expect(await stage(new Response(null, { status: 204 }))).toBeNull();
  // Nothing is staged, yet the commit succeeds and the server is changed.
  expect(await commitStagedClientConfig(ORIGIN, apply)).toBe(true);
  expect(apply).toHaveBeenCalled();
});

// An old document makes the commit resolve to false, while the other two cases make it throw. The
// daemon's "yes" shows that a merely truthy success isn't enough.
test.each([
  ['it has grown old', () => vi.advanceTimersByTime(300_001), false],
  [
    'there is no daemon',
    () => Object.assign(host, { inside: false }),
    'Server defaults can only be imported into a local daemon',
  ],
  [
    'the daemon refuses',
    () => host.daemon.mockResolvedValue({ success: 'yes' }),
    'Daemon rejected signed server configuration',
  ],
])('the server stays when %s', async (_, happen, outcome) => {
  // Staging comes first and succeeds, so the outcome is due to what happens between it and the
  // commit.
  await stage(envelopeOf());
  happen();
  expect(await commitStagedClientConfig(ORIGIN, apply).catch((error: Error) => error.message)).toBe(outcome);
  expect(apply).not.toHaveBeenCalled();
});

test('a change of server drops what was staged', async () => {
  await stage(envelopeOf());
  // The commit names the origin that was staged, so only the change in between can keep the
  // document from the daemon.
  setServerUrl('https://other.test');
  await commitStagedClientConfig(ORIGIN);
  expect(host.daemon).not.toHaveBeenCalled();
});
