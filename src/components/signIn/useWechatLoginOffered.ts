import { useEffect, useState, useSyncExternalStore } from 'react';
import { Platform } from 'react-native';
import { shouldOfferWechatLogin } from '@/auth/account/providerRules';
import { wechatSdk } from '@/auth/account/wechatSdk';
import { fetchServerEdition, wechatAuthAllowed } from '@/config/serverEdition';
import { getServerConfigGeneration, subscribeServerConfig } from '@/sync/server/serverConfig';

/** False until both the server in force and this phone are known to support it. */
export function useWechatLoginOffered(): boolean {
  const generation = useSyncExternalStore(subscribeServerConfig, getServerConfigGeneration);
  const [offeredIn, setOfferedIn] = useState<number | null>(null);

  useEffect(() => {
    let current = true;
    void askForOffer().then((offered) => {
      if (current && offered) setOfferedIn(generation);
    });
    return () => {
      current = false;
    };
  }, [generation]);

  return offeredIn === generation;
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
