/*
 * Reads each icon set as JSON text and parses it anew on every call, since nothing here keeps the
 * result.
 */
import { readLargeText } from '@/platform/largeText';
import type { IconShape } from './iconShapes';

export async function importOtherIcons(): Promise<Record<string, IconShape>> {
  return JSON.parse(await readLargeText('otherIcons'));
}

/** Paths by their export name. */
export async function importMaterialIcons(): Promise<Record<string, unknown>> {
  return JSON.parse(await readLargeText('materialIcons'));
}
