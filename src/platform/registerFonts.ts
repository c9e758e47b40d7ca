/** Makes font files known under a family name. Browsers fetch a file when a text first needs one of its characters. */
import monoItalic from '@fontsource/ibm-plex-mono/files/ibm-plex-mono-latin-400-italic.woff2';
import mono from '@fontsource/ibm-plex-mono/files/ibm-plex-mono-latin-400-normal.woff2';
import monoSemiBold from '@fontsource/ibm-plex-mono/files/ibm-plex-mono-latin-600-normal.woff2';
import sansItalic from '@fontsource/ibm-plex-sans/files/ibm-plex-sans-latin-400-italic.woff2';
import sans from '@fontsource/ibm-plex-sans/files/ibm-plex-sans-latin-400-normal.woff2';
import sansSemiBold from '@fontsource/ibm-plex-sans/files/ibm-plex-sans-latin-600-normal.woff2';
import { Asset } from 'expo-asset';

export type FontFiles = Record<string, number | string>;

/** The Latin letters of a family are a fifth of its whole file, and most pages need no others. */
const LATIN_SUBSETS: FontFiles = {
  'IBMPlexSans-Regular': sans,
  'IBMPlexSans-Italic': sansItalic,
  'IBMPlexSans-SemiBold': sansSemiBold,
  'IBMPlexMono-Regular': mono,
  'IBMPlexMono-Italic': monoItalic,
  'IBMPlexMono-SemiBold': monoSemiBold,
};
const LATIN = 'U+0-FF,U+131,U+152-153,U+2000-206F,U+20AC,U+2122,U+2191,U+2193,U+2212';
/** Up to the symbols. Without this limit, a Chinese character or an emoji would fetch a file that does not have it. */
const ALPHABETS_AND_SYMBOLS = 'U+0-27FF';

export async function registerFonts(files: FontFiles): Promise<void> {
  if (typeof document === 'undefined') return;
  for (const [family, file] of Object.entries(files)) {
    addFace(family, file, ALPHABETS_AND_SYMBOLS);
    // Where ranges overlap, the browser tries the face that was added last first.
    const subset = LATIN_SUBSETS[family];
    if (subset) addFace(family, subset, LATIN);
  }
}

/** Text that asks for a weight which its family lacks would be emboldened by the browser. */
function addFace(family: string, file: number | string, unicodeRange: string): void {
  const source = `url("${Asset.fromModule(file).uri}")`;
  const add = (name: string, weight: string) =>
    document.fonts.add(new FontFace(name, source, { display: 'swap', unicodeRange, weight }));
  if (!family.endsWith('SemiBold')) {
    add(family, 'normal');
    return;
  }
  add(family, '600');
  // A link or code in a heading names the regular family and inherits the heading's weight.
  add(family.replace('SemiBold', 'Regular'), '600');
}
