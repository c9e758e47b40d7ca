import { shallow } from 'zustand/shallow';
import { onHistoryMove } from '@/components/ui/layer/historyMoves';
import { watchTyping } from '@/platform/typing';
import { useWobbaStore } from '@/sync/personas/wobbaStore';
import { currentRoute } from '@/utils/currentRoute';
import { conversationOpened } from './runConversationNav';
import { useWobbaTabStore } from './wobbaTabStore';

/** Somebody who has opened a conversation or typed since is busy with something else, even if they came back. */
let moves = 0;
const move = () => {
  moves += 1;
};
conversationOpened.subscribe(move);
watchTyping(move);
// Going back also leads to conversations that have the same route.
onHistoryMove(move);

const place = () => [
  currentRoute(),
  useWobbaTabStore.getState().tab,
  useWobbaStore.getState().openThread?.threadId,
  moves,
];

export type IsStillHere = () => boolean;

/**
 * For code that navigates after a wait: call this before it, and navigate only if the returned function still says true.
 * Otherwise the result waits in its list.
 */
export function notePlace(): IsStillHere {
  const before = place();
  return () => shallow(before, place());
}
