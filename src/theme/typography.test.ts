/*
 * Checks which font styles Typography and semiBoldText return for a device and a font choice. The
 * desktop check is mocked, and the chosen fonts live in the module, so each case sets both before
 * it reads a style.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { isDesktopWeb } from '@/platform/desktopWeb';
import { semiBoldText, setThemeFonts, Typography } from './typography';

vi.mock('@/platform/desktopWeb', () => ({ isDesktopWeb: vi.fn(() => false) }));

afterEach(() => vi.mocked(isDesktopWeb).mockReturnValue(false));

/**
 * toStrictEqual tells an undefined fontFamily from a missing one, so this also checks that the key
 * is present to clear an earlier family.
 */
const platformUi = { fontFamily: undefined, fontStyle: 'italic' };
const platformMono = { fontFamily: 'monospace', fontStyle: 'italic' };
const plexUi = { fontFamily: 'IBMPlexSans-Italic' };
const plexMono = { fontFamily: 'IBMPlexMono-Italic' };

test.each([
  ['phone', null, plexUi, plexMono],
  ['desktop', null, platformUi, platformMono],
  ['phone', 'system', platformUi, plexMono],
  ['phone', 'mono-system', plexUi, platformMono],
  ['desktop', 'plex', plexUi, plexMono],
  ['phone', 'comic', plexUi, plexMono],
])('on a %s the choice %s gives its fonts', (device, choice, ui, mono) => {
  vi.mocked(isDesktopWeb).mockReturnValue(device === 'desktop');
  setThemeFonts(choice, choice);
  expect(Typography.default('italic')).toStrictEqual(ui);
  expect(Typography.mono('italic')).toStrictEqual(mono);
});

test('semibold text has its weight in every font, for characters that the font lacks', () => {
  setThemeFonts('system', null);
  expect(semiBoldText()).toEqual({ fontFamily: undefined, fontWeight: '600' });
  setThemeFonts('plex', null);
  // The weight beside a Plex family appears only where Platform.OS is 'web'.
  expect(semiBoldText()).toEqual({ fontFamily: 'IBMPlexSans-SemiBold', fontWeight: '600' });
});
