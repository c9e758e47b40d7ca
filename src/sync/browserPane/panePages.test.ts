/*
 * Checks how addresses are reduced to one form, which of them count as the app's own pages, and
 * when two of them are the same page. The cases centre on lookalikes: a website may use the app's
 * paths, and addresses that can't be parsed must still compare without failing.
 */
import { expect, test } from 'vitest';
import {
  buildCefPaneSessionUrl,
  canonicalPanePageUrl,
  isCefPaneSessionUrl,
  isPaneInternalPageUrl,
  isSamePanePage,
  CEF_BROWSER_NEW_TAB_URL as NEW_TAB,
  shouldNavigatePane,
} from './panePages';

// The fallback counts only when the address is blank or about:blank, and is itself reduced, so a
// fallback of about:blank ends at the new tab. A new tab with a query keeps it.
test.each([
  [undefined, undefined, NEW_TAB],
  [7, undefined, NEW_TAB],
  ['  ABOUT:blank ', undefined, NEW_TAB],
  [' /cef-newtab.html', undefined, NEW_TAB],
  [`${NEW_TAB}?wanted=Beans`, undefined, `${NEW_TAB}?wanted=Beans`],
  [' ', ' https://a.example ', 'https://a.example'],
  ['about:blank', 'about:blank', NEW_TAB],
  [' https://a.example/x ', 'https://b.example', 'https://a.example/x'],
])('%j, or else %j, is the page %s', (url, fallback, page) => {
  expect(canonicalPanePageUrl(url, fallback)).toBe(page);
});

test('the app knows its own pages', () => {
  const page = buildCefPaneSessionUrl('a/b', 'm&n');
  expect(page).toMatch(/\/pane\/session\/a%2Fb\?machineId=m%26n$/);
  // The last one puts a digit after the port, as in localhost:80810. It still starts with the
  // app's origin, but the rest begins with "0" and not with a slash, so it is refused.
  const conversations = [page, ` ${page}`, '/pane/session/x', undefined, page.replace('/pane', '0/pane')];
  expect(conversations.map(isCefPaneSessionUrl)).toEqual([true, true, true, false, false]);
  expect(['norvo-plugin://garden/map', '', NEW_TAB].map(isPaneInternalPageUrl)).toEqual([true, true, true]);
});

test.each([
  'https://evil.example/pane/session/x',
  '//evil.example/pane/session/x',
  'http://[/pane/session/x',
  'https://evil.example/?q=/pane/session/x',
  'https://evil.example/cef-newtab.html',
])('a website with the paths of the app’s pages is none of them: %s', (url) => {
  expect([isPaneInternalPageUrl(url), canonicalPanePageUrl(url)]).toEqual([false, url]);
});

// Equal strings match before any parsing, which is why "not an address" equals itself, yet never a
// real address.
test.each([
  ['https://a.example', 'https://a.example/', true],
  ['https://a.example/#1', 'https://a.example/#2', false],
  ['https://a.example/?q=1', 'https://a.example/', false],
  ['not an address', 'not an address', true],
  ['not an address', 'https://a.example', false],
  // All of these have the origin "null".
  ['norvo-plugin://garden/map', 'norvo-plugin://kitchen/map', false],
])('%s and %s are the same page: %s', (a, b, isSame) => {
  expect([isSamePanePage(a, b), shouldNavigatePane(a, b)]).toEqual([isSame, !isSame]);
});
