/** Decides where signing in with WeChat or Apple is offered, and by which method. */
const WECHAT_APP_ID_FORM = /^wx[0-9a-f]{16}$/;
const PLACEHOLDER_APP_ID = `wx${'0'.repeat(16)}`;

type Offer<Method> = { show: false } | { show: true; method: Method };

export function isRealWechatAppId(appId: string | null): boolean {
  return appId !== null && WECHAT_APP_ID_FORM.test(appId) && appId !== PLACEHOLDER_APP_ID;
}

/** A server can exchange only the codes of the WeChat app that it is registered under. */
export function wechatNativeLoginComplete(buildAppId: string | null, serverAppId: string | null): boolean {
  return isRealWechatAppId(buildAppId) && buildAppId === serverAppId;
}

export function shouldOfferWechatLogin(facts: {
  platform: string;
  buildAppId: string | null;
  editionAllowsWechat: boolean;
  serverAuthMethods: readonly string[] | null;
  serverAppId: string | null;
  installed: boolean;
  forceShow: boolean;
}): boolean {
  return (
    isPhone(facts.platform) &&
    facts.editionAllowsWechat &&
    (facts.serverAuthMethods ?? []).includes('wechat') &&
    wechatNativeLoginComplete(facts.buildAppId, facts.serverAppId) &&
    (facts.installed || facts.forceShow)
  );
}

/** For linking WeChat to an account. What is linked always shows, so that it can be unlinked. */
export function decideWechatBinding(facts: {
  platform: string;
  iosStorefront: boolean;
  supported: boolean;
  linked: boolean;
  sdkUsable: boolean;
}): Offer<'sdk' | 'browser'> {
  const method = isPhone(facts.platform) && facts.sdkUsable ? 'sdk' : 'browser';
  const linkable = facts.supported && !(facts.iosStorefront && method === 'browser');
  return facts.linked || linkable ? { show: true, method } : { show: false };
}

export function shouldOfferAppleLogin(facts: {
  platform: string;
  serverAuthMethods: readonly string[] | null;
  appleWebSignIn: boolean;
}): Offer<'native' | 'web'> {
  if (!facts.serverAuthMethods?.includes('apple') || facts.platform === 'android') return { show: false };
  if (facts.platform === 'ios') return { show: true, method: 'native' };
  return facts.appleWebSignIn ? { show: true, method: 'web' } : { show: false };
}

function isPhone(platform: string): boolean {
  return platform === 'ios' || platform === 'android';
}
