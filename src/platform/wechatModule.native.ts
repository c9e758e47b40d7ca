import { requireOptionalNativeModule } from 'expo';
import type { NativeWechatModule, WechatAuthResult } from './wechatModule';

export type { NativeWechatModule, WechatAuthResult };

export function nativeWechatModule(): NativeWechatModule | null {
  return requireOptionalNativeModule<NativeWechatModule>('NorvoWechat');
}
