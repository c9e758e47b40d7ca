/** The conversations in which sources of messages are mounted, and whether they receive any. */
import type { InboxSourceSession } from '../ops/inboxSources';

/** The first source stands for all of them. */
export type MountedSources = readonly [InboxSourceSession, ...InboxSourceSession[]];

export type MountedConversation = { sessionId: string; sources: MountedSources };

export type SourceHealth = 'ok' | 'warning' | 'error' | 'idle';

/** More sources than these are summed up in one line. */
export const MOUNTED_CHIPS_FOLD_THRESHOLD = 2;
const SUMMARY_PLATFORMS = 3;

/** The conversations come in the order in which the machine lists them. */
export function mountedConversations(rows: readonly InboxSourceSession[]): MountedConversation[] {
  const bySession = new Map<string, [InboxSourceSession, ...InboxSourceSession[]]>();
  for (const row of rows) {
    const sources = bySession.get(row.sessionId);
    if (sources) sources.push(row);
    else bySession.set(row.sessionId, [row]);
  }
  return [...bySession].map(([sessionId, sources]) => ({ sessionId, sources }));
}

export function mountedSourceLabel({ displayName, source }: InboxSourceSession): string {
  return displayName?.trim() || source;
}

/** Lists the sources for a dialog, one a line. */
export function mountedSourceList(rows: readonly InboxSourceSession[]): string {
  return rows.map((row) => `• ${mountedSourceLabel(row)}`).join('\n');
}

/** A conversation without a title is named after its first source. */
export function mountedConversationTitle(title: string | undefined, [first]: MountedSources): string {
  return title?.trim() || mountedSourceLabel(first);
}

export function sourceHealth(state: string | undefined): SourceHealth {
  switch (state) {
    case 'receiving':
      return 'ok';
    case 'reconnecting':
      return 'warning';
    case 'unavailable':
      return 'error';
    default:
      return 'idle';
  }
}

/** The worst state of several sources counts, but a paused one is ignored while another receives messages. */
export function aggregateHealth(states: readonly (string | undefined)[]): SourceHealth {
  const all = states.map(sourceHealth);
  if (all.includes('error')) return 'error';
  if (all.includes('warning')) return 'warning';
  return all.length === 0 || all.includes('ok') ? 'ok' : 'idle';
}

/** The first few platforms, each once. */
export function distinctPlatforms(
  rows: readonly InboxSourceSession[],
  platformOf: (source: string) => string | undefined,
): string[] {
  const names = rows.map(({ source }) => platformOf(source)?.trim() ?? '').filter(Boolean);
  return [...new Set(names)].slice(0, SUMMARY_PLATFORMS);
}
