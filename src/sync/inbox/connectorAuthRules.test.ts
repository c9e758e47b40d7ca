/*
 * Checks the rules for links during a connector's sign-in: which link opens the vendor's app,
 * where a navigation leads, and what reason a refusal gives.
 */
import { expect, test } from 'vitest';
import { authNavigation, refusalInCallback, resolveCompanionAppUrl } from './connectorAuthRules';

test.each<[string | undefined, string[], string | null]>([
  ['post://open', [], 'post://open'],
  ['https://post.example', ['1post', 'https', 'Post:anything', 'other'], 'post://'],
  ['file:///etc/passwd', ['ms-msdt', 'javascript'], null],
  [undefined, [], null],
])('with the launch address %s and the schemes %o the app opens by %s', (appLaunchUrl, appSchemes, link) => {
  expect(resolveCompanionAppUrl({ appLaunchUrl, appSchemes })).toBe(link);
});

// An address without a scheme counts as a page, but a Windows path must not pass for one.
test.each([
  ['', 'page'],
  ['https://post.example/auth/callback?code=1', 'page'],
  ['about:blank', 'page'],
  ['http://127.0.0.1:1455/auth/callback?code=1', 'callback'],
  ['http://LOCALHOST/auth/callback#x', 'callback'],
  ['http://localhost/auth/callback/more', 'page'],
  ['post://signed-in', 'app'],
  ['ms-msdt:/id', 'blocked'],
  ['search-ms:query=x', 'blocked'],
  ['file:///C:/run.exe', 'blocked'],
  ['C:\\run.exe', 'blocked'],
])('on the page of a vendor %s leads to: %s', (url, kind) => {
  expect(authNavigation(url)).toBe(kind);
});

// Only a parameter named "error" counts, not a value. The description goes before the code, with
// "+" read as a space and the fragment cut off.
test.each([
  ['?code=1&state=error', null],
  ['?error=access_denied', 'access_denied'],
  ['?error=access_denied&error_description=You+declined#x', 'You declined'],
])('the answer %s gives the reason %s', (query, reason) => {
  expect(refusalInCallback(`http://localhost/auth/callback${query}`)).toBe(reason);
});
