/** Determines what the user of the desktop app is looking at. */
import { wobbaById } from '@/sync/personas/wobbaLookup';
import type { OpenThreadRef, WobbaRecord } from '@/sync/personas/wobbaRecords';
import { decodePathPart } from '@/utils/routePath';

const CONVERSATION_PATH = /^\/(?:session|wobba\/[^/]+\/thread)\/([^/]+)/;
const WOBBA_HOME_PATH = /^\/wobba\/([^/]+)\/?$/;

export function visibleConversationSession(
  path: string,
  wobbas: readonly WobbaRecord[],
  openThread: OpenThreadRef | null,
  homeShowsConversation = false,
  rootWobbaId: string | null = null,
): string | null {
  const idIn = (pattern: RegExp) => decodePathPart(pattern.exec(path)?.[1] ?? '');
  const wobba = wobbaById(
    wobbas,
    path === '/' && homeShowsConversation ? rootWobbaId : idIn(WOBBA_HOME_PATH),
  );
  if (!wobba) return idIn(CONVERSATION_PATH) || null;
  return openThread?.wobbaId === wobba.id ? openThread.threadId : wobba.mainThreadId || null;
}

/** A window behind others is not active, but may still be visible. */
export function computeDesktopActivity(page: { visibilityState: string; hasFocus: boolean }) {
  const visible = page.visibilityState === 'visible';
  return { appActive: visible && page.hasFocus, freezeAnimations: !visible };
}
