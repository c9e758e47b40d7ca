// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { setCurrentLanguage } from '.';

test('the page names the language it is in', () => {
  expect(document.documentElement.lang).toBe('en');
  setCurrentLanguage('ko');
  expect(document.documentElement.lang).toBe('ko');
});
