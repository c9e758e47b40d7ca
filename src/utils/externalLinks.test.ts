import { afterEach, expect, test } from 'vitest';
import {
  isNativeOsHandledLink,
  isOpenableByPlugins,
  linkScheme,
  registerPluginExternalLinkSchemes,
  resetPluginExternalLinkSchemes,
  routeLink,
  unnamedHost,
} from './externalLinks';

afterEach(resetPluginExternalLinkSchemes);

test.each([
  [' HTTPS://a ', 'in-app-pane', 'os'],
  ['pellu://session/a', 'in-app-route', 'in-app-route'],
  ['custom://session/a', 'in-app-route', 'in-app-route'],
  ['mailto:a@b.example', 'os', 'os'],
  ['ftp://a', 'blocked', 'os'],
  ['javascript:alert(1)', 'blocked', 'os'],
  ['C:\\dir\\file', 'blocked', 'os'],
  ['no link', 'blocked', 'os'],
])('%s goes to "%s" on the desktop and to "%s" elsewhere', (link, onDesktop, elsewhere) => {
  expect(routeLink(link, true, ['custom'])).toBe(onDesktop);
  expect(routeLink(link, false, ['custom'])).toBe(elsewhere);
});

test.each([
  ['https://bank.example/login', 'https://evil.example/bank', 'evil.example'],
  ['www.bank.example', 'https://evil.example/', 'evil.example'],
  ['https://bank.example@evil.example/', 'https://bank.example@evil.example/', 'evil.example'],
  ['\u200b(https://bank.example)', 'https://evil.example/', 'evil.example'],
  ['https://Bank.example', 'https://www.bank.example/login', null],
  ['https://bank.example, …', 'https://bank.example', null],
  ['https://bank.example.', 'https://bank.example', null],
  ['http://localhost:3000', 'http://localhost:3000/', null],
  ['bank.com/login', 'https://evil.example/', 'evil.example'],
  ['bank.co.uk', 'https://evil.example/', 'evil.example'],
  ['Bank.com', 'https://www.bank.com/login', null],
  ['bank.community', 'https://code.example/', null],
  ['österreich.at.', 'https://österreich.at/', null],
  ['README.md', 'https://code.example/README.md', null],
  ['the bank', 'https://bank.example', null],
])('the words "%s" on %s leave out the host %s', (words, link, host) => {
  expect(unnamedHost(words, link)).toBe(host);
});

test('plugins declare links for other apps, for as long as their machine lists them', () => {
  const declare = (schemes: string[], enabled = true) =>
    registerPluginExternalLinkSchemes('m', [{ enabled, externalLinks: { schemes } }, {}]);
  declare(['Zoommtg ', 'https', 'norvo-plugin', 'shell', 'a b', '1a']);
  expect(linkScheme('ZOOMMTG://1')).toBe('zoommtg');
  expect(routeLink('ZOOMMTG://1', true)).toBe('os');
  expect(['https://a', 'norvo-plugin:a', 'shell:a', 'a b:c', '1a:b'].filter(isNativeOsHandledLink)).toEqual(
    [],
  );

  registerPluginExternalLinkSchemes('other', []);
  expect(isNativeOsHandledLink('zoommtg://1')).toBe(true);
  declare(['zoommtg'], false);
  expect(isNativeOsHandledLink('zoommtg://1')).toBe(false);
});

test('a plugin can have an app opened, but no file and no program', () => {
  const urls = [
    'https://a',
    'zoommtg://1',
    'mailto:a',
    'file:///a',
    'ms-msdt:/id',
    'shell:a',
    'norvo://a',
    'C:\\a.exe',
    '/a',
  ];
  expect(urls.filter(isOpenableByPlugins)).toEqual(['https://a', 'zoommtg://1', 'mailto:a']);
});
