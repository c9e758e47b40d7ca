/** What the desktop app's windows keep and share of their browser panes. */
import { z } from 'zod';
import { windowStorage } from '@/platform/windowStorage';
import { parseJson } from '@/utils/json';
import { PANE_STORAGE_KEYS, writeWindowRecord } from '../settings/windowRecords';
import { CEF_PANE_DEFAULT_WIDTH, clampPaneWidth } from './paneMetrics';
import { type PaneTabRow, suggestedPages } from './paneTabs';

type StoredPane = { open: boolean; width: number };

const StoredPanesSchema = z.object({
  bySessionId: z.record(z.string(), z.unknown()),
});

const StoredPaneSchema = z.object({
  open: z
    .unknown()
    .optional()
    .transform((open) => open === true),
  width: z.number().transform(clampPaneWidth).catch(CEF_PANE_DEFAULT_WIDTH),
});

/** Which panes were open, and how wide. Their tabs come from the host. */
export function loadPaneState(): Map<string, StoredPane> {
  const stored = StoredPanesSchema.safeParse(parseJson(windowStorage.read(PANE_STORAGE_KEYS.panes)));
  const panes = new Map<string, StoredPane>();
  for (const [sessionId, value] of Object.entries(stored.data?.bySessionId ?? {})) {
    const pane = StoredPaneSchema.safeParse(value);
    if (sessionId && pane.success) panes.set(sessionId, pane.data);
  }
  return panes;
}

export function persistPaneState({
  activeSessionId,
  bySessionId,
}: {
  activeSessionId: string | null;
  bySessionId: ReadonlyMap<string, StoredPane>;
}): void {
  const panes = Array.from(bySessionId, ([sessionId, { open, width }]) => [sessionId, { open, width }]);
  const record = { activeSessionId, bySessionId: Object.fromEntries(panes) };
  writeWindowRecord(PANE_STORAGE_KEYS.panes, JSON.stringify(record));
}

/** For the host's list of suggestions under the address bar. */
export function persistOmniboxTabs(tabs: readonly PaneTabRow[]): void {
  writeWindowRecord(PANE_STORAGE_KEYS.omniboxTabs, JSON.stringify(suggestedPages(tabs)));
}
