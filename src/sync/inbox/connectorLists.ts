/** How the inbox screens fold, search and open their lists of connectors. */

/** How many rows a folded group shows. */
export const CONNECTOR_GROUP_PREVIEW = 5;

const CONNECTED_STATES: ReadonlySet<string> = new Set(['connecting', 'listening', 'reconnecting', 'stopped']);

export function previewRows<Row>(
  rows: readonly Row[],
  isExpanded: boolean,
): { rows: readonly Row[]; hasMore: boolean } {
  const hasMore = !isExpanded && rows.length > CONNECTOR_GROUP_PREVIEW;
  return { rows: hasMore ? rows.slice(0, CONNECTOR_GROUP_PREVIEW) : rows, hasMore };
}

export function defaultConnectorTab(connected: number): 'connected' | 'available' {
  return connected > 0 ? 'connected' : 'available';
}

/** Whether a source that a plugin declares by itself is set up, even if it receives nothing now. */
export function isConnectedStaticState(state: string): boolean {
  return CONNECTED_STATES.has(state);
}

export function matchesConnectorQuery(query: string, ...fields: unknown[]): boolean {
  const sought = query.trim().toLocaleLowerCase();
  return (
    !sought || fields.some((field) => typeof field === 'string' && field.toLocaleLowerCase().includes(sought))
  );
}
