/** The icons that only plugins and the user name. */
import type { IconShape } from './iconShapes';

export async function importOtherIcons(): Promise<Record<string, IconShape>> {
  return (await import('./shapes/other')).otherIcons;
}

/** Paths by their export name. */
export function importMaterialIcons(): Promise<Record<string, unknown>> {
  return import('@mdi/js');
}
