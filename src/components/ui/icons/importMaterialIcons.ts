/** The paths of the icons that only a few plugins name, by their export name. */
export function importMaterialIcons(): Promise<Record<string, unknown>> {
  return import('@mdi/js');
}
