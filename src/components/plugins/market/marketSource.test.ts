import { expect, test } from 'vitest';
import { finishedMarket } from './marketSource';

const url = 'https://plugins.example';

test.each([
  ['', { url, authHeader: undefined }],
  ['  ', { url, authHeader: undefined }],
  [' secret://vault/a ', { url, authHeader: 'secret://vault/a' }],
  ['Secret://vault/a', null],
  ['Bearer 1234', null],
])('with the authorization %j a marketplace is saved as %j', (auth, saved) => {
  expect(finishedMarket({ url: ` ${url} `, auth })).toEqual(saved);
});

test('without an address nothing is saved', () => {
  expect(finishedMarket({ url: ' ', auth: '' })).toBeNull();
});
