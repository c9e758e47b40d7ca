import { createContext, use } from 'react';

/** Provided by a bubble in which a long press selects text (see `useBubbleSelection`). */
export const MessageLongPressContext = createContext<{ openMenuOnly: () => void } | null>(null);

/** The long-press handler of a picture or card inside a bubble, which opens the bubble's menu without a selection. */
export function useCardLongPress(): (() => void) | undefined {
  return use(MessageLongPressContext)?.openMenuOnly;
}
