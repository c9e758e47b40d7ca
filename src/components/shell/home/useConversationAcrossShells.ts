/**
 * Keeps the open conversation on screen when a tablet is turned or a window is resized. The stack shell names it in the
 * home's `session` parameter; the split shell ignores that, and has routes and the open thread instead.
 */
import { useIsFocused, useLocalSearchParams, useNavigation } from 'expo-router';
import { useEffect, useEffectEvent, useLayoutEffect, useRef } from 'react';
import { markOpenThreadHandoff } from '@/components/wobba/openThreadHandoff';
import { conversationOpened } from '@/components/wobba/runConversationNav';
import { openConversation } from '@/components/wobba/useOpenConversation';
import { useWobbaHomeMode } from '@/sync/personas/useHomeMode';
import { useWobbaStore } from '@/sync/personas/wobbaStore';
import { textParam } from './homeDecision';

type HomeParams = { session?: string; machineId?: string };

export function useConversationAcrossShells(split: boolean): void {
  // Unlike the router, this writes to the home also while another screen lies over it.
  const home = useNavigation<{ setParams(params: HomeParams): void }>();
  const params = useLocalSearchParams();
  const session = textParam(params.session);
  const isFocused = useIsFocused();
  const isModeKnown = useWobbaHomeMode() !== 'pending';

  // A layout effect, since the new shell's home clears the open thread in an effect as it mounts.
  const wasSplit = useRef(split);
  useLayoutEffect(() => {
    if (wasSplit.current === split) return;
    wasSplit.current = split;
    const { openThread } = useWobbaStore.getState();
    // Under another screen a new parameter would be lost: the browser's Back restores the earlier ones.
    if (!isFocused) markOpenThreadHandoff(openThread);
    else if (openThread && !session) home.setParams({ session: openThread.threadId });
  }, [split, isFocused, session, home]);

  const dropSelection = useEffectEvent(() => home.setParams({ session: undefined, machineId: undefined }));
  // Each step has a task of its own. The router writes the browser's history from the difference between two states: it
  // would repeat the Back that led here, or leave `session` in the entry to which Back returns.
  const handOver = useEffectEvent((id: string) => {
    const machineId = textParam(params.machineId);
    dropSelection();
    setTimeout(() => openConversation(id, { machineId }));
  });
  useEffect(() => {
    if (!split || !session) return;
    // Under another screen it waits, unless the user chooses another conversation first.
    if (!isFocused || !isModeKnown) return conversationOpened.subscribe(() => dropSelection());
    const timer = setTimeout(() => handOver(session));
    return () => clearTimeout(timer);
  }, [split, session, isFocused, isModeKnown]);
}
