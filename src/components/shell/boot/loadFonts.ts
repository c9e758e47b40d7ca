/** The app's own font families, under the names that styles use. */

import logo from '@expo-google-fonts/bricolage-grotesque/700Bold/BricolageGrotesque_700Bold.ttf';
import mono from '@expo-google-fonts/ibm-plex-mono/400Regular/IBMPlexMono_400Regular.ttf';
import monoItalic from '@expo-google-fonts/ibm-plex-mono/400Regular_Italic/IBMPlexMono_400Regular_Italic.ttf';
import monoSemiBold from '@expo-google-fonts/ibm-plex-mono/600SemiBold/IBMPlexMono_600SemiBold.ttf';
import sans from '@expo-google-fonts/ibm-plex-sans/400Regular/IBMPlexSans_400Regular.ttf';
import sansItalic from '@expo-google-fonts/ibm-plex-sans/400Regular_Italic/IBMPlexSans_400Regular_Italic.ttf';
import sansSemiBold from '@expo-google-fonts/ibm-plex-sans/600SemiBold/IBMPlexSans_600SemiBold.ttf';
import spaceMono from '@expo-google-fonts/space-mono/400Regular/SpaceMono_400Regular.ttf';
import { registerFonts } from '@/platform/registerFonts';
import { AsyncLock } from '@/utils/AsyncLock';

/**
 * Weight and slant are part of the name: semi-bold sans is a family of its own,
 * IBMPlexSans-SemiBold, beside IBMPlexSans-Regular.
 */
const FONTS = {
  SpaceMono: spaceMono,
  'IBMPlexSans-Regular': sans,
  'IBMPlexSans-Italic': sansItalic,
  'IBMPlexSans-SemiBold': sansSemiBold,
  'IBMPlexMono-Regular': mono,
  'IBMPlexMono-Italic': monoItalic,
  'IBMPlexMono-SemiBold': monoSemiBold,
  'BricolageGrotesque-Bold': logo,
};

/**
 * Makes a second caller wait for a registration in progress. With the flag alone, it would return
 * at once, before the fonts are there.
 */
const lock = new AsyncLock();
let tried = false;

/** Loads the fonts once for each process. If that fails, the app uses the platform's fonts. */
export function loadFonts(): Promise<void> {
  return lock.inLock(async () => {
    if (tried) return;
    // Set before the attempt, so a failed one isn't repeated when the app's start runs again.
    tried = true;
    // The start awaits this together with the engine, so a rejection here would make the whole
    // start count as failed.
    await registerFonts(FONTS).catch(() => {});
  });
}
