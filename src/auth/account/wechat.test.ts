// @vitest-environment happy-dom
import { createHash, createPrivateKey, createPublicKey } from 'node:crypto';
import { expect, test, vi } from 'vitest';
import { getPublicKeyForBox } from '@/encryption/libsodium';
import type { WechatAuthResult } from '@/platform/wechatModule';
import { setServerUrl } from '@/sync/server/serverConfig';
import { getOrCreateDeviceAuthPublicKey } from './deviceAuthKey';
import { decideWechatBinding, shouldOfferAppleLogin, shouldOfferWechatLogin } from './providerRules';
import { serverByHand } from './serverByHand.fixture';
import { createWechatSdk } from './wechatSdk';
import { connectWechatWithSdk, signInWithWechat } from './wechatSignIn';

const { APP_ID, listeners, module } = vi.hoisted(() => {
  const listeners = new Set<(result: WechatAuthResult) => void>();
  const module = {
    registerApp: vi.fn(async () => true),
    isWechatInstalled: async () => true,
    sendAuthRequest: vi.fn(async (_scope: string, _state: string) => true),
    addListener(_event: string, listener: (result: WechatAuthResult) => void) {
      listeners.add(listener);
      return { remove: () => listeners.delete(listener) };
    },
  };
  return { APP_ID: 'wx0123456789abcdef', listeners, module };
});
vi.mock('@/platform/wechatModule', () => ({ nativeWechatModule: () => module }));
vi.mock('@/auth/tokenRefresh', () => ({ ensureFreshAccess: async () => 'token' }));
vi.mock('@/config/appConfig', () => ({
  config: { serverUrl: 'https://one.example' },
  loadAppConfig: () => ({ wechatAppId: APP_ID, wechatUniversalLink: 'https://one.example/app/' }),
}));

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

/** WeChat answers before it has acknowledged the request. */
function wechatAnswers(result: WechatAuthResult) {
  module.sendAuthRequest.mockImplementationOnce(async (_scope, state) => {
    for (const listener of listeners) listener({ state, ...result });
    return true;
  });
}

test.each([
  [{ errorCode: -2 }, null],
  [{ errorCode: -4 }, 'denied'],
  [{ errorCode: -1 }, 'wechatUnavailable'],
  [{ errorCode: 0 }, 'wechatNoCode'],
  [{ errorCode: 0, code: 'c', state: 'of another request' }, 'callbackTimeout'],
])('the result %o ends the sign-in with %s before anything is sent to the server', async (result, key) => {
  const { pass, requests } = serverByHand();
  wechatAnswers(result);
  const outcome = signInWithWechat().catch((failure) => failure.key);
  await pass(300_000);
  expect([await outcome, requests, listeners.size]).toEqual([key, [], 0]);
});

test("a code is exchanged for tokens under the installation's lasting key", async () => {
  const publicKey = await getOrCreateDeviceAuthPublicKey();
  const { answer, requests } = serverByHand();
  wechatAnswers({ errorCode: 0, code: 'c' });
  const tokens = signInWithWechat();
  await answer({ accessToken: 'a', expiresIn: null });
  expect(await tokens).toMatchObject({ accessToken: 'a', expiresIn: 3600 });
  expect(requests[0]?.body).toEqual({
    code: 'c',
    publicKey,
    platform: 'mobile',
    machineId: expect.any(String),
  });
});

test('linking sends nothing when another server was chosen while WeChat was open', async () => {
  const { pass, requests } = serverByHand();
  wechatAnswers({ errorCode: 0, code: 'c' });
  const linked = connectWechatWithSdk();
  setServerUrl('https://two.example');
  await pass(0);
  expect(requests).toEqual([]);
  expect(await linked).toBeNull();
});

test('callers share a registration; one that failed is tried again, a good one never', async () => {
  module.registerApp.mockClear().mockRejectedValueOnce(new Error('not yet'));
  const sdk = createWechatSdk({
    findModule: () => module,
    buildConfig: () => ({ appId: APP_ID, universalLink: 'link', forceShow: false }),
    createState: () => 'state',
  });
  for (const installed of [false, true, true]) {
    expect(await Promise.all([sdk.isInstalled(), sdk.isInstalled()])).toEqual([installed, installed]);
  }
  expect(module.registerApp).toHaveBeenCalledTimes(2);
});

test('the key of a seed is the one that Node derives from the first half of its digest', () => {
  const seed = new Uint8Array(32).fill(7);
  const secret = createHash('sha512').update(seed).digest().subarray(0, 32);
  const key = Buffer.concat([Buffer.from('302e020100300506032b656e04220420', 'hex'), secret]);
  const { x } = createPublicKey(createPrivateKey({ key, format: 'der', type: 'pkcs8' })).export({
    format: 'jwk',
  });
  expect(Buffer.from(getPublicKeyForBox(seed)).toString('base64url')).toBe(x);
});

const PLACEHOLDER = `wx${'0'.repeat(16)}`;

test.each([
  [{}, true],
  [{ installed: false }, false],
  [{ installed: false, forceShow: true }, true],
  [{ platform: 'web' }, false],
  [{ serverAuthMethods: null }, false],
  [{ serverAppId: 'wxfedcba9876543210', forceShow: true }, false],
  [{ buildAppId: PLACEHOLDER, serverAppId: PLACEHOLDER }, false],
])('WeChat on a phone that has it, but %o, is offered: %s', (change, offered) => {
  const ids = { buildAppId: APP_ID, serverAppId: APP_ID };
  const phone = { platform: 'android', installed: true, forceShow: false };
  const allowed = { editionAllowsWechat: true, serverAuthMethods: ['wechat'] };
  expect(shouldOfferWechatLogin({ ...ids, ...phone, ...allowed, ...change })).toBe(offered);
});

test.each([
  [{}, 'sdk'],
  [{ sdkUsable: false }, 'browser'],
  [{ sdkUsable: false, iosStorefront: true }, false],
  [{ supported: false }, false],
  [{ supported: false, linked: true }, 'sdk'],
])('linking WeChat with %o goes by: %s', (change, way) => {
  const facts = { platform: 'ios', iosStorefront: false, supported: true, linked: false, sdkUsable: true };
  const offer = decideWechatBinding({ ...facts, ...change });
  expect(offer.show && offer.method).toBe(way);
});

test.each([
  ['ios', ['apple'], false, 'native'],
  ['ios', [], true, false],
  ['android', ['apple'], true, false],
  ['web', ['apple'], true, 'web'],
  ['web', ['apple'], false, false],
])('Apple on %s with %o (web: %s) goes by: %s', (platform, serverAuthMethods, appleWebSignIn, way) => {
  const offer = shouldOfferAppleLogin({ platform, serverAuthMethods, appleWebSignIn });
  expect(offer.show && offer.method).toBe(way);
});
