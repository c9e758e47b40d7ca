/** Decides whether a screen offers to sign in with Google. */

import { clientEdition } from '@/config/editionFeatures';
import { fetchServerEdition } from '@/config/serverEdition';
import { useServerUrl } from '@/hooks/useServerUrl';
import { useKeyedLoad } from '@/loading/useKeyedLoad';
import { getOfficialCloudRegion, type ServerRegion } from '@/sync/server/serverRegion';

export type GoogleOfferInput = {
  editionAllowsGoogle: boolean;
  region: ServerRegion;
  /** Undefined until the server has answered, as is the next field. */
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
  const editionAllowsGoogle = editionAllowsGoogleLogin();
  const { data: edition } = useKeyedLoad(editionAllowsGoogle ? serverUrl : null, () => fetchServerEdition());
  return shouldOfferGoogleLogin({
    editionAllowsGoogle,
    region: getOfficialCloudRegion(serverUrl),
    serverAuthMethods: edition?.authMethods,
    serverOAuthProviders: edition?.oauthProviders,
  });
}
