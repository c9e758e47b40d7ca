/** What the conversations are called in which sources of messages are mounted. */
import { useShallow } from 'zustand/react/shallow';
import { wobbaOfConversation } from '../personas/wobbaLookup';
import type { WobbaRecord } from '../personas/wobbaRecords';
import { useWobbaStore } from '../personas/wobbaStore';
import { getSessionName } from '../session/sessionPresentation';
import { isUntitledChatSentinel } from '../session/untitledChat';
import { useStorage } from '../store/storage';
import type { Session } from '../store/types';

/** Conversations of these kinds have names that only machines read. */
const FLAVORS_WITHOUT_TITLE: ReadonlySet<string | undefined> = new Set(['task', 'workspace-member']);

/** By conversation; those without a title are left out. The map stays the same until a title changes. */
export function useMountedConversationTitles(ids: readonly string[]): ReadonlyMap<string, string> {
  const wobbas = useWobbaStore((state) => state.wobbas);
  return useStorage(
    useShallow(({ sessions }) => {
      const titles = new Map<string, string>();
      for (const id of ids) {
        const title = mountedConversationTitleOf(id, sessions.get(id), wobbas);
        if (title) titles.set(id, title);
      }
      return titles;
    }),
  );
}

/** Its persona's name, else its own. */
export function mountedConversationTitleOf(
  id: string,
  session: Pick<Session, 'metadata'> | undefined,
  wobbas: readonly WobbaRecord[],
): string | undefined {
  return wobbaOfConversation(id, wobbas)?.name?.trim() || (session && ownConversationTitle(session));
}

function ownConversationTitle(session: Pick<Session, 'metadata'>): string | undefined {
  const { metadata } = session;
  if (!metadata || isUntitledChatSentinel(metadata.name)) return undefined;
  // One that was made for a source would go by the source's name, which stands below the title anyway.
  if (!metadata.dutySource?.trim()) return getSessionName(session).trim() || undefined;
  return FLAVORS_WITHOUT_TITLE.has(metadata.flavor?.trim()) ? undefined : metadata.name?.trim() || undefined;
}
