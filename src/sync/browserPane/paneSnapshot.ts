/** The browser panes as their host reports them. A field that can't be read counts as missing. */
import { z } from 'zod';
import { listOf, optionalFlag, optionalNumber, optionalText, readRows } from '@/utils/lenient';
import { type HostPaneTab, normalizePanePresentation, normalizePaneTabDriver } from './paneTabs';

const WebKindSchema = z.object({
  type: z.literal('web'),
  profileId: z.string().catch('default'),
  driver: z.unknown().optional().transform(normalizePaneTabDriver),
  presentable: z.string().catch('unknown'),
  targetId: optionalText,
});

const AppKindSchema = z.object({
  type: z.literal('app'),
  page: z.object({ url: z.string(), pageKind: z.string().catch('') }),
});

const HostTabSchema: z.ZodType<HostPaneTab> = z.object({
  id: z.string(),
  kind: z.union([WebKindSchema, AppKindSchema]),
  state: z.object({ type: z.string() }).catch({ type: 'live' }),
  url: optionalText,
  title: optionalText,
  order: z.number().catch(0),
});

const FailureSchema = z.object({ tabId: z.string(), reason: z.string().catch(''), url: optionalText });
const SuspendedSchema = z.object({ tabId: z.string(), url: optionalText, title: optionalText });

const SnapshotSchema = z.object({
  sessionId: z.string().min(1),
  /** Tabs that are about to close are left out. */
  tabs: listOf(HostTabSchema).transform((tabs) => tabs.filter(({ state }) => state.type !== 'closing')),
  activeTabId: optionalText,
  closedTabIds: listOf(z.string()),
  failed: listOf(FailureSchema),
  /** Without a list, the known ones stay. */
  suspended: z
    .unknown()
    .optional()
    .transform((rows) => (Array.isArray(rows) ? readRows(rows, SuspendedSchema) : undefined)),
  paneOpen: optionalFlag,
  presentation: z.unknown().optional().transform(normalizePanePresentation),
  presentationRevision: optionalNumber,
});

/** The pane of one conversation. */
export type PaneSessionSnapshot = z.output<typeof SnapshotSchema>;

/** All of a computer's panes. */
export type PaneWorld = { activeSessionId: string | null; sessions: PaneSessionSnapshot[] };

/** Null when it names no conversation. */
export function readPaneSnapshot(value: unknown): PaneSessionSnapshot | null {
  return SnapshotSchema.safeParse(value).data ?? null;
}

const WorldSchema = z.object({
  activeSessionId: z.string().min(1).nullable().catch(null),
  sessions: listOf(SnapshotSchema),
});

export function readPaneWorld(value: unknown): PaneWorld {
  return WorldSchema.safeParse(value).data ?? { activeSessionId: null, sessions: [] };
}
