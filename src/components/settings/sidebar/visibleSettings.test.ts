/*
 * Checks the grouping, the search and the limits of the app store against the real list of
 * settings pages. Only the platform is mocked, so adding, moving or renaming a page can change the
 * expected lists.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { SETTINGS_CATEGORIES } from '@/components/navigation/settingsDestinations';
import type { PlatformName } from '@/platform/runningApp';
import { visibleSettingsGroups } from './visibleSettings';

/**
 * Hoisted because vi.mock moves above the imports, where an ordinary constant would not be
 * initialized yet.
 */
const platform = vi.hoisted((): { name: PlatformName } => ({ name: 'web' }));
// Reads the name at each call, so a test can switch the platform without importing again.
vi.mock('@/platform/runningApp', () => ({ platformName: () => platform.name, applicationId: () => null }));

// Undoes the switch to iOS for whichever test runs next.
beforeEach(() => {
  platform.name = 'web';
});

function shown(search: string) {
  const groups = visibleSettingsGroups(SETTINGS_CATEGORIES, search);
  return groups.map(({ group, categories }) => `${group}: ${categories.map(({ id }) => id).join(' ')}`);
}

test('the pages are listed by group', () => {
  const personal =
    'personal: general theme account secrets machines companion-devices shortcuts usage storage archived-threads';
  const app = 'app: about features';
  expect(shown('  ')).toEqual([personal, 'integrations: profiles mcp voice hooks', app]);
});

test('a search matches names in any case, and leaves out empty groups', () => {
  expect(shown(' ACC ')).toEqual(['personal: account']);
  expect(shown('ab')).toEqual(['app: about']);
  expect(shown('nothing like it')).toEqual([]);
});

test('iOS leaves out the pages that the app store does not allow', () => {
  platform.name = 'ios';
  // Compared with the web, shortcuts, voice and features are missing.
  expect(shown('')).toEqual([
    'personal: general theme account secrets machines companion-devices usage storage archived-threads',
    'integrations: profiles mcp hooks',
    'app: about',
  ]);
});
