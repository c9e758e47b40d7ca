import { expect, test } from 'vitest';
import { isLoadableIconUrl, safeBrandColor } from './connectorIconRules';

test.each([
  [' DATA:image/png;base64,AA==', true, true],
  ['https://icons.example/a.png', true, true],
  ['http://127.0.0.1:80/a.png', true, false],
  ['http://[::1]/a.png', true, false],
  ['http://LOCALHOST/a.png', true, false],
  ['ftp://icons.example/a.png', false, false],
  ['https://', false, false],
  ['javascript:alert(1)', false, false],
  [null, false, false],
])('the icon at %s: in a browser %s, on a phone %s', (address, inBrowser, onPhone) => {
  expect([isLoadableIconUrl(address, 'web'), isLoadableIconUrl(address, 'ios')]).toEqual([
    inBrowser,
    onPhone,
  ]);
});

test('only plain colours are a brand’s', () => {
  expect(['#abc ', '#A1B2C3', '#A1B2C3D4', '#abcd', 'red', 'rgb(1,2,3)', ''].map(safeBrandColor)).toEqual([
    '#abc',
    '#A1B2C3',
    '#A1B2C3D4',
    undefined,
    undefined,
    undefined,
    undefined,
  ]);
});
