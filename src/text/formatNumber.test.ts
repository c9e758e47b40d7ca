import { afterEach, expect, test } from 'vitest';
import { setCurrentLanguage } from '.';
import { formatNumber } from './formatNumber';

afterEach(() => setCurrentLanguage('en'));

test.each([
  ['en', '1,250,000', '1250.00'],
  ['de', '1.250.000', '1250,00'],
  ['ru', '1\u00A0250\u00A0000', '1250,00'],
  ['ja', '1,250,000', '1250.00'],
])('%s writes %s and %s', (language, grouped, amount) => {
  setCurrentLanguage(language);
  expect([formatNumber(1_250_000), formatNumber(1250, 2)]).toEqual([grouped, amount]);
});
