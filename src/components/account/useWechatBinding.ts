import { useSyncExternalStore } from 'react';
import { Platform } from 'react-native';
import { decideWechatBinding, wechatNativeLoginComplete } from '@/auth/account/providerRules';
import { wechatSdk } from '@/auth/account/wechatSdk';
import { fetchServerEdition, wechatAuthAllowed } from '@/config/serverEdition';
import { isIosStorefrontBuild } from '@/config/storefrontPolicy';
import { useKeyedLoad } from '@/loading/useKeyedLoad';
import { getServerConfigGeneration, subscribeServerConfig } from '@/sync/server/serverConfig';

/** Returns whether and how WeChat can be linked to the account or unlinked from it. */
export function useWechatBinding(linked: boolean): ReturnType<typeof decideWechatBinding> {
  const generation = useSyncExternalStore(subscribeServerConfig, getServerConfigGeneration);
  const { data } = useKeyedLoad(generation, readSupport);
  return decideWechatBinding({
    platform: Platform.OS,
    iosStorefront: isIosStorefrontBuild(),
    // Until the server has answered, or if it doesn't, the build decides.
    supported: data?.supported ?? wechatAuthAllowed(),
    linked,
    sdkUsable: data?.sdkUsable ?? false,
  });
}

async function readSupport(): Promise<{ supported: boolean; sdkUsable: boolean }> {
  const [server, installed] = await Promise.all([fetchServerEdition(), wechatSdk.isInstalled()]);
  const buildAppId = wechatSdk.buildConfig()?.appId ?? null;
  return {
    supported: wechatAuthAllowed() && (!server || server.authMethods.includes('wechat')),
    sdkUsable: installed && wechatNativeLoginComplete(buildAppId, server?.wechatNativeAppId ?? null),
  };
}
