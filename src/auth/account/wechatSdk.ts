/** Requests an authorization code from the WeChat app on this phone. */
import { loadAppConfig } from '@/config/appConfig';
import { encodeBase64 } from '@/encryption/base64';
import { secureRandomBytes } from '@/encryption/randomBytes';
import { type NativeWechatModule, nativeWechatModule, type WechatAuthResult } from '@/platform/wechatModule';
import { textOf } from '@/utils/json';

export const WECHAT_ERR_OK = 0;
export const WECHAT_ERR_USER_CANCEL = -2;
export const WECHAT_ERR_AUTH_DENIED = -4;
export const WECHAT_LOGIN_SCOPE = 'snsapi_userinfo';

const AUTH_TIMEOUT_MS = 300_000;
const STATE_BYTES = 16;

export type WechatBuildConfig = {
  appId: string;
  universalLink: string;
  /** Offers the sign-in even where the WeChat app is not found. */
  forceShow: boolean;
};

export class WechatAuthError extends Error {
  override name = 'WechatAuthError';

  constructor(
    readonly reason: 'unavailable' | 'denied' | 'sendFailed' | 'noCode' | 'timeout',
    readonly errorCode?: number,
  ) {
    super(`wechat auth ${reason}${errorCode === undefined ? '' : ` (${errorCode})`}`);
  }
}

export function getWechatBuildConfig(): WechatBuildConfig | null {
  const { wechatAppId, wechatUniversalLink, wechatForceShow } = loadAppConfig();
  const appId = textOf(wechatAppId);
  const universalLink = textOf(wechatUniversalLink);
  return appId && universalLink ? { appId, universalLink, forceShow: wechatForceShow === true } : null;
}

export function createWechatSdk({
  findModule,
  buildConfig,
  createState,
}: {
  findModule: () => NativeWechatModule | null;
  buildConfig: () => WechatBuildConfig | null;
  createState: () => string;
}) {
  let registration: Promise<NativeWechatModule | null> | null = null;

  const register = async () => {
    const module = findModule();
    const config = buildConfig();
    return module && config && (await module.registerApp(config.appId, config.universalLink)) ? module : null;
  };

  /** A failed registration is forgotten, so that the next call tries again. */
  const registered = () => {
    registration ??= register()
      .catch(() => null)
      .then((module) => {
        if (!module) registration = null;
        return module;
      });
    return registration;
  };

  return {
    buildConfig,

    async isInstalled(): Promise<boolean> {
      try {
        return (await (await registered())?.isWechatInstalled()) ?? false;
      } catch {
        return false;
      }
    },

    /** Null when the user cancelled. */
    async requestAuthCode(): Promise<string | null> {
      const module = await registered();
      if (!module) throw new WechatAuthError('unavailable');
      return codeOf(await authorize(module, createState()));
    },
  };
}

export const wechatSdk = createWechatSdk({
  findModule: nativeWechatModule,
  buildConfig: getWechatBuildConfig,
  createState: () => encodeBase64(secureRandomBytes(STATE_BYTES), 'base64url'),
});

function authorize(module: NativeWechatModule, state: string): Promise<WechatAuthResult> {
  let release = () => {};
  return new Promise<WechatAuthResult>((resolve, reject) => {
    // Listening begins first: the result may come before the request is acknowledged.
    const subscription = module.addListener('onAuthResult', (result) => {
      if (result.state === state) resolve(result);
    });
    const timer = setTimeout(() => reject(new WechatAuthError('timeout')), AUTH_TIMEOUT_MS);
    release = () => {
      clearTimeout(timer);
      subscription.remove();
    };
    const notSent = () => reject(new WechatAuthError('sendFailed'));
    module.sendAuthRequest(WECHAT_LOGIN_SCOPE, state).then((sent) => sent || notSent(), notSent);
  }).finally(() => release());
}

function codeOf({ errorCode, code }: WechatAuthResult): string | null {
  if (errorCode === WECHAT_ERR_USER_CANCEL) return null;
  if (errorCode === WECHAT_ERR_AUTH_DENIED) throw new WechatAuthError('denied', errorCode);
  if (errorCode !== WECHAT_ERR_OK) throw new WechatAuthError('sendFailed', errorCode);
  if (!code) throw new WechatAuthError('noCode');
  return code;
}
