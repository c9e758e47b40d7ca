/** The native module through which some phone packages talk to the WeChat app. Browsers and the desktop have none. */
export type WechatAuthResult = { errorCode: number; code?: string; state?: string };

export type NativeWechatModule = {
  /** True when registered. */
  registerApp(appId: string, universalLink: string): Promise<boolean>;
  isWechatInstalled(): Promise<boolean>;
  /** True when handed to WeChat; the result comes as an event that carries the same state. */
  sendAuthRequest(scope: string, state: string): Promise<boolean>;
  addListener(event: 'onAuthResult', listener: (result: WechatAuthResult) => void): { remove(): void };
};

export function nativeWechatModule(): NativeWechatModule | null {
  return null;
}
