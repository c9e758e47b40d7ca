/** Derives the view of a conversation's page from its records. */
import { wobbaGlassHeaderContentHeight } from '@/components/wobba/glassMetrics';
import { callHeaderSubtitle, sessionHeaderSubtitle } from '@/sync/personas/texts/callTexts';
import type { Metadata } from '@/sync/session/sessionMetadata';
import { formatPathRelativeToHome } from '@/utils/paths';

/** "strip" only keeps a phone's status bar readable, if there is no room for a header. */
export type ConversationHeaderKind = 'none' | 'strip' | 'glass' | 'bar';

export function conversationHeaderKind(page: {
  paneMode: boolean;
  isPhoneOnItsSide: boolean;
  isLoaded: boolean;
  isCompact: boolean;
}): ConversationHeaderKind {
  if (page.paneMode) return 'none';
  if (page.isPhoneOnItsSide) return 'strip';
  return page.isLoaded && page.isCompact ? 'glass' : 'bar';
}

/** The height that a floating header covers, or null if the content starts below the header. */
export function floatingHeaderInset(
  kind: ConversationHeaderKind,
  safeTop: number,
  split: boolean,
): number | null {
  return kind === 'glass' ? safeTop + wobbaGlassHeaderContentHeight(!split) : null;
}

export function conversationSubtitle(metadata: Metadata | null, isCompact: boolean): string | undefined {
  if (!metadata) return undefined;
  const { path, homeDir, description } = metadata;
  return sessionHeaderSubtitle({
    isWobba: isCompact,
    callSubtitle: callHeaderSubtitle(metadata),
    description: description?.trim(),
    pathLabel: path ? formatPathRelativeToHome(path, homeDir) : undefined,
  });
}

/** The connectors whose messages the conversation gets. Older machines support only one. */
export function mountedSourcesOf(metadata: Metadata | null): readonly string[] {
  return metadata?.dutySources ?? (metadata?.dutySource ? [metadata.dutySource] : []);
}

const WIDE_PERMISSION_MODES: ReadonlySet<string> = new Set(['bypassPermissions', 'yolo', 'safe-yolo']);

/** Whether the agent acts without asking, even on messages from a connector. */
export function hasWidePermissions(permissionMode: string | null | undefined): boolean {
  return WIDE_PERMISSION_MODES.has(permissionMode ?? '');
}
