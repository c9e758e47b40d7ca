/**
 * What users did with a conversation's page, apart from what they wrote. It outlives the page: they find it again when
 * they come back, and when another layout mounts the page anew.
 */
import { isSplitShellNow } from '@/hooks/useDeviceClass';
import { captureAccount } from '@/sync/server/captureAccount';
import { subscribeSessionTailRestore } from '@/sync/transcript/jumps/tailRestore';
import type { StreamParts } from './live/streamParts';
import type { ReaderPlace } from './scroll/readerPlace';

/** The row may be gone from memory when the list is mounted again. `messageId` is the id under which the machine knows it. */
export type KeptPlace = ReaderPlace & { messageId: string };

type ConversationState = {
  isSameAccount: () => boolean;
  /** Where the reader was at the last layout switch. Null if they followed the end, or have opened the conversation since. */
  place: KeptPlace | null;
  /** The same for the list that is still there: React renders the new layout's list before it removes that one. */
  placeInList: (() => KeptPlace | null) | null;
  /**
   * The steps of tool groups that the user has opened, or closed if they start open, in the order of the presses. The id
   * of a group would not do: it changes with the first step, as when the user allows the call before it.
   */
  toggledStepIds: readonly string[];
  /** The store keeps only the newest part of a long answer. */
  streamParts: StreamParts | undefined;
};

/**
 * In these steps the new layout may mount a page and remove it again, which takes seconds on a busy device. Whoever opens
 * the conversation meanwhile sees its end all the same.
 */
const LAYOUT_SWITCH_MS = 10_000;

const states = new Map<string, ConversationState>();

export function conversationState(sessionId: string): ConversationState {
  const existing = states.get(sessionId);
  if (existing?.isSameAccount()) return existing;
  const state: ConversationState = {
    isSameAccount: captureAccount(),
    place: null,
    placeInList: null,
    toggledStepIds: [],
    streamParts: undefined,
  };
  states.set(sessionId, state);
  // The user opens the conversation at its end.
  if (!existing) subscribeSessionTailRestore(sessionId, () => forgetPlace(sessionId));
  return state;
}

function forgetPlace(sessionId: string): void {
  const state = states.get(sessionId);
  if (state) state.place = null;
}

let switchedAt = Number.NEGATIVE_INFINITY;

/** Whether a page is removed because the layout changes. `wasSplit` is the layout that mounted it. */
export function isLayoutSwitch(wasSplit: boolean): boolean {
  if (isSplitShellNow() !== wasSplit) switchedAt = performance.now();
  return performance.now() - switchedAt < LAYOUT_SWITCH_MS;
}
