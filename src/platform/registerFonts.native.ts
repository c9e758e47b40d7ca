/** Makes font files known under a family name; phones load them before the first text is drawn. */
import { loadAsync } from 'expo-font';
import type { FontFiles } from './registerFonts';

export async function registerFonts(files: FontFiles): Promise<void> {
  await loadAsync(files);
}
