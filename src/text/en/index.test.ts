/*
 * Checks finished English sentences through t, the same lookup by dotted key that callers use, so
 * key, parameters and wording are tested together.
 */
import { expect, test } from 'vitest';
import { PRODUCT_NAME } from '@/config/branding';
import { t } from '..';

// The string '1' takes the plural, unlike the number 1. Three closed tabs show "+2" because the
// named one is not counted again.
test.each([
  [t('time.minutesAgo', { count: 1 }), '1 minute ago'],
  [t('time.minutesAgo', { count: 0 }), '0 minutes ago'],
  [t('time.minutesAgo', { count: '1' }), '1 minutes ago'],
  [t('errors.retryIn', { seconds: 1 }), 'Retry in 1 second'],
  [t('chatList.searchesCount', { count: 2 }), '2 searches'],
  [t('browser.tabsSuspended', { label: 'News', count: 1 }), 'News was closed while idle'],
  [t('browser.tabsSuspended', { label: 'News', count: 3 }), 'News was closed while idle (+2)'],
  [t('settings.featureToggled', { feature: 'Calls', enabled: false }), 'Calls disabled'],
  [t('newSessionStarter.title'), `What should ${PRODUCT_NAME} work on?`],
])('%s', (text, expected) => {
  expect(text).toBe(expected);
});
