/*
 * Reads the icon paths as JSON text and parses it.
 */
import { readLargeText } from '@/platform/largeText';

export async function importMaterialIcons(): Promise<Record<string, unknown>> {
  return JSON.parse(await readLargeText('materialIcons'));
}
