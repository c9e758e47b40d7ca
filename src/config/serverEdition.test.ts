import { afterEach, beforeEach, expect, test, vi } from 'vitest';

// Each load begins with empty stores.
vi.unmock('@/platform/keyValueStore');

const GLOBAL = 'https://cloud.norvo.example';
const send = vi.fn<typeof fetch>();

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal('fetch', send);
  send.mockReset();
});

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllEnvs();
  vi.unstubAllGlobals();
});

async function load(variant = '', serverUrl = 'https://own.test') {
  vi.resetModules();
  vi.stubEnv('NORVO_BUILD_VARIANT', variant);
  vi.stubEnv('NORVO_PELLU_SERVER_URL', serverUrl);
  return { ...(await import('./serverEdition')), ...(await import('@/sync/server/serverConfig')) };
}

function answer(document: unknown): void {
  send.mockImplementation(async () => Response.json(document));
}

test('the document is read field by field, and the build fills what the server leaves out', async () => {
  const { fetchServerEdition } = await load();
  answer({
    id: 7,
    displayName: 'Theirs',
    authMethods: ['wechat', 4, 'email-password'],
    oauthProviders: ['github', null],
    appleWebSignIn: { clientId: 'app' },
    openRegistration: 'true',
    features: { voice: true, skillhub: 'yes' },
  });
  expect(await fetchServerEdition()).toEqual({
    id: 'standard',
    displayName: 'Norvo',
    authMethods: ['wechat', 'email-password'],
    oauthProviders: ['github'],
    wechatNativeAppId: null,
    appleWebSignIn: true,
    openRegistration: false,
    payments: true,
    features: { voice: true },
  });
  expect(send.mock.lastCall?.[0]).toBe('https://own.test/public/edition');
});

test.each([
  ['no features', () => Response.json({ authMethods: [] })],
  ['no list of methods', () => Response.json({ authMethods: 'wechat', features: {} })],
  ['a refusal', () => Response.json({ authMethods: [], features: {} }, { status: 503 })],
  ['no JSON', () => new Response('<html>')],
])(
  'an answer with %s is ignored: the build decides, and the next call requests it again',
  async (_what, reply) => {
    const { isFeatureAvailable, resolveLoginAuthMethods } = await load('global');
    send.mockImplementation(async () => reply());
    expect(await isFeatureAvailable('voice')).toBe(true);
    expect(await isFeatureAvailable('enterpriseSkills')).toBe(false);
    expect(await resolveLoginAuthMethods()).toEqual(['email-password', 'apple', 'generic-oauth']);
    expect(send).toHaveBeenCalledTimes(3);
  },
);

test('build and server must both offer a feature or a way to sign in', async () => {
  const { isFeatureAvailable, resolveLoginAuthMethods } = await load('global');
  answer({
    authMethods: ['wechat', 'apple', 'email-password'],
    features: { voice: false, enterpriseSkills: true, skillhub: true },
  });
  const available = [isFeatureAvailable('voice'), isFeatureAvailable('enterpriseSkills')];
  expect(await Promise.all([...available, isFeatureAvailable('skillhub')])).toEqual([false, false, true]);
  expect(await resolveLoginAuthMethods()).toEqual(['apple', 'email-password']);
});

test('an answer is cached for a minute, for its own server', async () => {
  const { fetchServerEdition, setServerUrl } = await load();
  answer({ authMethods: [], features: {} });
  await fetchServerEdition();
  vi.advanceTimersByTime(59_999);
  await fetchServerEdition();
  expect(send).toHaveBeenCalledTimes(1);
  vi.advanceTimersByTime(1);
  await fetchServerEdition();
  setServerUrl('https://other.test');
  await fetchServerEdition();
  expect(send).toHaveBeenCalledTimes(3);
});

test('WeChat sign-in follows the last answer of this server, and never reaches the global cloud', async () => {
  const own = await load();
  expect(own.wechatAuthAllowed()).toBe(true);
  answer({ authMethods: ['apple'], features: {} });
  await own.fetchServerEdition();
  vi.advanceTimersByTime(3_600_000);
  expect(own.wechatAuthAllowed()).toBe(false);
  own.setServerUrl('https://other.test');
  expect(own.wechatAuthAllowed()).toBe(true);

  const global = await load('', GLOBAL);
  expect(global.wechatAuthAllowed()).toBe(false);
  send.mockRejectedValue(new TypeError('offline'));
  expect(await global.resolveLoginAuthMethods()).not.toContain('wechat');
});
