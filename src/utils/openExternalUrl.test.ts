/*
 * Checks which addresses reach the system, with `openWithOs` replaced by a mock so that nothing
 * really opens.
 */
import { expect, test, vi } from 'vitest';
import { openWithOs } from '@/platform/openWithOs';
import { openExternalUrl } from './openExternalUrl';

vi.mock('@/platform/openWithOs', () => ({ openWithOs: vi.fn(async () => {}) }));

test('only web addresses leave the app: the system would run a file', async () => {
  for (const url of ['file:///bin/sh', 'javascript:alert(1)', '/etc/passwd', '']) {
    await expect(openExternalUrl(url)).rejects.toThrow('Not a web address');
  }
  await openExternalUrl('HTTPS://norvo.example/a');
  // The whole list of calls is compared, which also proves that none of the refused addresses got
  // through.
  expect(vi.mocked(openWithOs).mock.calls).toEqual([['HTTPS://norvo.example/a']]);
});
