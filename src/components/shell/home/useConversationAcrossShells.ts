/**
 * Keeps the open conversation on screen when a tablet is rotated or a window is resized. The stack shell
 * names it in the home's `session` parameter. The split shell ignores that parameter, and uses routes and the
 * open thread instead.
 */
import { useIsFocused, useLocalSearchParams, useNavigation } from 'expo-router';
import { useEffect, useEffectEvent, useLayoutEffect, useRef } from 'react';
import { markOpenThreadHandoff } from '@/components/navigation/openThreadHandoff';
import { conversationOpened } from '@/components/navigation/runConversationNav';
import { openConversation } from '@/components/navigation/useOpenConversation';
import { useWobbaHomeMode } from '@/sync/personas/useHomeMode';
import { useWobbaStore } from '@/sync/personas/wobbaStore';
import { textParam } from './homeDecision';

type HomeParams = { session?: string; machineId?: string };

export function useConversationAcrossShells(split: boolean): void {
  // Unlike the router, this changes the home's parameters even while another screen lies over it.
  const home = useNavigation<{ setParams(params: HomeParams): void }>();
  const params = useLocalSearchParams();
  const session = textParam(params.session);
  const isFocused = useIsFocused();
  const isModeKnown = useWobbaHomeMode() !== 'pending';

  // This must be a layout effect, since the new shell's home clears the open thread in an effect when it
  // mounts.
  const wasSplit = useRef(split);
  useLayoutEffect(() => {
    if (wasSplit.current === split) return;
    wasSplit.current = split;
    const { openThread } = useWobbaStore.getState();
    // Beneath another screen, a new parameter would be lost: the browser's Back restores the earlier ones.
    if (!isFocused) markOpenThreadHandoff(openThread);
    else if (openThread && !session) home.setParams({ session: openThread.threadId });
  }, [split, isFocused, session, home]);

  const dropSelection = useEffectEvent(() => home.setParams({ session: undefined, machineId: undefined }));
  // Each step runs in a task of its own, because the router derives the browser's history from the difference
  // between two states. In one task, it would repeat the Back that led here, or leave `session` in the entry
  // to which Back returns.
  const handOver = useEffectEvent((id: string) => {
    const machineId = textParam(params.machineId);
    dropSelection();
    setTimeout(() => openConversation(id, { machineId, keepsPlace: true }));
  });
  useEffect(() => {
    if (!split || !session) return;
    // Beneath another screen this waits, unless the user opens another conversation first.
    if (!isFocused || !isModeKnown) return conversationOpened.subscribe(() => dropSelection());
    const timer = setTimeout(() => handOver(session));
    return () => clearTimeout(timer);
  }, [split, session, isFocused, isModeKnown]);
}
