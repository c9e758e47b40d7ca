/** Makes font files known under a family name. Browsers fetch a file when a text first asks for it. */
import { Asset } from 'expo-asset';

export type FontFiles = Record<string, number | string>;

export async function registerFonts(files: FontFiles): Promise<void> {
  if (typeof document === 'undefined') return;
  for (const [family, file] of Object.entries(files)) {
    document.fonts.add(new FontFace(family, `url("${Asset.fromModule(file).uri}")`, { display: 'swap' }));
  }
}
