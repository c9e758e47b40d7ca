import { expect, test } from 'vitest';
import { parseNativeUpdateResponse } from './updateStatus';

const updateUrl = 'https://example.com/app';

test.each([
  [{ updateUrl }, { available: true, updateUrl, force: false }],
  [
    {
      update_url: updateUrl,
      updateUrl: 'other',
      available: true,
      force: true,
      latestVersion: '2.0',
      minVersion: 1,
    },
    { available: true, updateUrl, force: true, latestVersion: '2.0' },
  ],
  [
    { update_url: '', updateUrl, available: false, update_required: true },
    { available: true, updateUrl, force: false },
  ],
  [{ updateUrl, available: false }, { available: false }],
  [{ available: true }, { available: false }],
  [null, { available: false }],
])('the server answers %j', (body, status) => {
  expect(parseNativeUpdateResponse(body)).toEqual(status);
});
