/** What a conversation's page derives from its records. */
import { wobbaGlassHeaderContentHeight } from '@/components/wobba/glassMetrics';
import { callHeaderSubtitle, sessionHeaderSubtitle } from '@/sync/personas/texts/callTexts';
import type { Metadata } from '@/sync/session/sessionMetadata';
import { formatPathRelativeToHome } from '@/utils/paths';

/** "strip" keeps a phone's status bar readable where there is no room for a header. */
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

/** How much of the page's top a floating header covers. Null where the content begins below the header. */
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

/** The sources whose messages reach the conversation. Older machines name a single one. */
export function mountedSourcesOf(metadata: Metadata | null): readonly string[] {
  return metadata?.dutySources ?? (metadata?.dutySource ? [metadata.dutySource] : []);
}

const WIDE_PERMISSION_MODES: ReadonlySet<string> = new Set(['bypassPermissions', 'yolo', 'safe-yolo']);

/** The agent acts without asking, also on what arrives from a source. */
export function hasWidePermissions(permissionMode: string | null | undefined): boolean {
  return WIDE_PERMISSION_MODES.has(permissionMode ?? '');
}
