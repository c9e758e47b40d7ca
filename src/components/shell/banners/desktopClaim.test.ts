import { expect, test } from 'vitest';
import { desktopClaimBannerLines, desktopClaimText, readDesktopClaim } from './desktopClaim';

const NOW = 10_000_000;

test.each([
  [null, []],
  [{ holders: [], cooldownUntilMs: NOW }, []],
  [{ cooldownUntilMs: NOW + 1_200 }, ['Stopped: agents may not control the desktop for 2s']],
  [
    {
      holders: [
        { sessionId: '0123456789', kind: 'desktop', sinceMs: NOW - 59_000 },
        { sessionId: 'b', label: 'Taxes', sinceMs: NOW - 61 * 60_000 },
        { sessionId: 'c', label: 'Trip', kind: 'app', app: 'Maps', sinceMs: NOW },
      ],
    },
    [
      'Session "01234567" is controlling your desktop · 0 min',
      'Session "Taxes" is controlling your desktop · 61 min',
      'Session "Trip" is operating Maps in the background',
    ],
  ],
  [{ holders: [{ sessionId: 'a', label: null }] }, ['Session "a" is controlling your desktop · 0 min']],
])('%j', (claim, texts) => {
  expect(desktopClaimBannerLines(readDesktopClaim(claim), NOW).map(desktopClaimText)).toEqual(texts);
});
