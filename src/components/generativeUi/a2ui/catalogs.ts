/** The catalogues of components for surfaces. Agents write these exact ids. */

export const BASIC_CATALOG_ID = 'https://a2ui.org/specification/v1_0/catalogs/basic/catalog.json';
export const MCP_CATALOG_ID = 'https://a2ui.org/specification/v1_0/catalogs/mcp/catalog.json';
export const NORVO_WORKBENCH_CATALOG_ID = 'https://norvo.example/a2ui/catalogs/workbench/v1/catalog.json';

export const SUPPORTED_CATALOG_IDS = [BASIC_CATALOG_ID, NORVO_WORKBENCH_CATALOG_ID, MCP_CATALOG_ID] as const;

export const BASIC_COMPONENTS: ReadonlySet<string> = new Set([
  'Text',
  'Image',
  'Icon',
  'Video',
  'AudioPlayer',
  'Row',
  'Column',
  'List',
  'Card',
  'Tabs',
  'Modal',
  'Divider',
  'Button',
  'TextField',
  'CheckBox',
  'ChoicePicker',
  'Slider',
  'DateTimeInput',
]);

export const WORKBENCH_COMPONENTS: ReadonlySet<string> = new Set([
  'Chart',
  'Metric',
  'DataTable',
  'KeyValue',
  'Progress',
  'Badge',
  'Callout',
  'Stepper',
  'Conditional',
]);

export const MCP_COMPONENTS: ReadonlySet<string> = new Set(['McpApp']);

const COMPONENTS: ReadonlyMap<string, ReadonlySet<string>> = new Map([
  [BASIC_CATALOG_ID, BASIC_COMPONENTS],
  [NORVO_WORKBENCH_CATALOG_ID, WORKBENCH_COMPONENTS],
  [MCP_CATALOG_ID, MCP_COMPONENTS],
]);

/** Without a catalogue, the component may be in any of them. */
export function isKnownComponent(type: string, catalogId?: string): boolean {
  if (catalogId) return COMPONENTS.get(catalogId)?.has(type) ?? false;
  return SUPPORTED_CATALOG_IDS.some((id) => isKnownComponent(type, id));
}

/**
 * Finds the catalogue of a component. If the component names one, only that one counts. Otherwise all are searched, the
 * surface's own first, since a surface may mix catalogues.
 */
export function inferComponentCatalogId(
  type: string,
  ownCatalogId?: string,
  surfaceCatalogId?: string,
): string | undefined {
  if (ownCatalogId) return isKnownComponent(type, ownCatalogId) ? ownCatalogId : undefined;
  if (surfaceCatalogId && isKnownComponent(type, surfaceCatalogId)) return surfaceCatalogId;
  return SUPPORTED_CATALOG_IDS.find((id) => isKnownComponent(type, id));
}
