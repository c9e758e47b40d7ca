import { useSyncExternalStore } from 'react';
import { Platform } from 'react-native';
import { shouldOfferWechatLogin } from '@/auth/account/providerRules';
import { wechatSdk } from '@/auth/account/wechatSdk';
import { fetchServerEdition, wechatAuthAllowed } from '@/config/serverEdition';
import { useKeyedLoad } from '@/loading/useKeyedLoad';
import { getServerConfigGeneration, subscribeServerConfig } from '@/sync/server/serverConfig';

/** Returns false until both the current server and this phone are known to support it. */
export function useWechatLoginOffered(): boolean {
  const generation = useSyncExternalStore(subscribeServerConfig, getServerConfigGeneration);
  return useKeyedLoad(generation, askForOffer).data ?? false;
}

async function askForOffer(): Promise<boolean> {
  const build = wechatSdk.buildConfig();
  if (!build || !wechatAuthAllowed()) return false;
  const [server, installed] = await Promise.all([fetchServerEdition(), wechatSdk.isInstalled()]);
  return shouldOfferWechatLogin({
    platform: Platform.OS,
    buildAppId: build.appId,
    editionAllowsWechat: wechatAuthAllowed(),
    serverAuthMethods: server?.authMethods ?? null,
    serverAppId: server?.wechatNativeAppId ?? null,
    installed,
    forceShow: build.forceShow,
  });
}
