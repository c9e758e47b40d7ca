import { Linking } from 'react-native';
import { beforeEach, expect, test, vi } from 'vitest';
import { openWithOs } from './openWithOs';

const openUrl = vi.spyOn(Linking, 'openURL').mockResolvedValue(undefined);

beforeEach(() => {
  openUrl.mockClear();
});

test.each([
  'javascript:alert(1)',
  ' JavaScript:alert(1)',
  'java\nscript:alert(1)',
  'data:text/html,a',
  'blob:a',
])('a browser is never given %j', async (url) => {
  await expect(openWithOs(url)).rejects.toThrow('Not an address to open');
  expect(openUrl).not.toHaveBeenCalled();
});

test('other links go to the system', async () => {
  await openWithOs('mailto:a@b.c');
  expect(openUrl).toHaveBeenCalledExactlyOnceWith('mailto:a@b.c');
});
