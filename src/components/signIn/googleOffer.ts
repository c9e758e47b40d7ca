/** Whether a screen offers to sign in with Google. */
import { useEffect, useState } from 'react';
import { clientEdition } from '@/config/editionFeatures';
import { fetchServerEdition, type ServerEditionInfo } from '@/config/serverEdition';
import { useServerUrl } from '@/hooks/useServerUrl';
import { getOfficialCloudRegion, type ServerRegion } from '@/sync/server/serverRegion';

export type GoogleOfferInput = {
  editionAllowsGoogle: boolean;
  region: ServerRegion;
  /** Absent while the server hasn't told, like the next. */
  serverAuthMethods?: readonly string[];
  serverOAuthProviders?: readonly string[];
};

export function editionAllowsGoogleLogin(): boolean {
  return clientEdition().authMethods.includes('generic-oauth');
}

export function shouldOfferGoogleLogin(input: GoogleOfferInput): boolean {
  const { editionAllowsGoogle, region, serverAuthMethods, serverOAuthProviders } = input;
  if (!editionAllowsGoogle || serverAuthMethods?.includes('generic-oauth') === false) return false;
  return serverOAuthProviders?.includes('google') ?? region !== 'cn';
}

export function useGoogleLoginOffered(): boolean {
  const serverUrl = useServerUrl();
  const [told, setTold] = useState<{ serverUrl: string; edition: ServerEditionInfo | null }>();
  const editionAllowsGoogle = editionAllowsGoogleLogin();

  useEffect(() => {
    if (!editionAllowsGoogle) return;
    let current = true;
    void fetchServerEdition().then((edition) => {
      if (current) setTold({ serverUrl, edition });
    });
    return () => {
      current = false;
    };
  }, [serverUrl, editionAllowsGoogle]);

  const edition = told?.serverUrl === serverUrl ? told.edition : null;
  return shouldOfferGoogleLogin({
    editionAllowsGoogle,
    region: getOfficialCloudRegion(serverUrl),
    serverAuthMethods: edition?.authMethods,
    serverOAuthProviders: edition?.oauthProviders,
  });
}
