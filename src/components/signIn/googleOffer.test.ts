import { expect, test } from 'vitest';
import { type GoogleOfferInput, shouldOfferGoogleLogin } from './googleOffer';

test.each<[Partial<GoogleOfferInput>, boolean]>([
  [{}, true],
  [{ region: 'cn' }, false],
  [{ region: 'cn', serverOAuthProviders: ['google'] }, true],
  [{ serverOAuthProviders: [] }, false],
  [{ serverAuthMethods: ['wechat'], serverOAuthProviders: ['google'] }, false],
  [{ editionAllowsGoogle: false, serverOAuthProviders: ['google'] }, false],
])('with %j, it is offered: %s', (input, offered) => {
  expect(shouldOfferGoogleLogin({ editionAllowsGoogle: true, region: 'global', ...input })).toBe(offered);
});
