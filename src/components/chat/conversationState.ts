/**
 * What users did with a conversation's page, beside its composer. It outlives the page: they find it again when they come
 * back, and when another layout mounts the page anew.
 */
import { isSplitShellNow } from '@/hooks/useDeviceClass';
import { noteReloadLoss } from '@/platform/reloadLosses';
import { captureAccount } from '@/sync/server/captureAccount';
import { subscribeSessionTailRestore } from '@/sync/transcript/jumps/tailRestore';
import type { StreamParts } from './live/streamParts';
import type { ReaderPlace } from './scroll/readerPlace';

/** What is being written in an editor within the transcript. */
export type Edit = { text: string; hasFocus?: boolean };

/** The row may be gone from memory when the list is mounted again. `messageId` is the id under which the machine knows it. */
export type KeptPlace = ReaderPlace & { messageId: string };

type ConversationState = {
  /** A command's prompt may ask for a password. */
  isSameAccount: () => boolean;
  /** Where the reader was when a layout switch removed the list. Null if they followed the end. */
  place: KeptPlace | null;
  /** The same for the list that is still there: React renders the new layout's list before it removes that one. */
  placeInList: (() => KeptPlace | null) | null;
  /** Tool groups that the user has opened, or closed if they start open, in the order of the presses. */
  toggledGroupIds: readonly string[];
  /** By what they belong to: the id of a message that is being changed, or the question of a running command. */
  edits: Map<string, Edit>;
  /** The store keeps only the newest part of a long answer. */
  streamParts: StreamParts | undefined;
};

/** In these steps the new layout may mount a page and remove it again. */
const LAYOUT_SWITCH_MS = 1000;

const states = new Map<string, ConversationState>();
noteReloadLoss(() => [...states.values()].some((state) => state.edits.size > 0 && state.isSameAccount()));

export function conversationState(sessionId: string): ConversationState {
  const existing = states.get(sessionId);
  if (existing?.isSameAccount()) return existing;
  const state: ConversationState = {
    isSameAccount: captureAccount(),
    place: null,
    placeInList: null,
    toggledGroupIds: [],
    edits: new Map(),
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

export function editOf(sessionId: string, key: string): Edit | null {
  return conversationState(sessionId).edits.get(key) ?? null;
}

export function keepEdit(sessionId: string, key: string, edit: Edit | null): void {
  const { edits } = conversationState(sessionId);
  if (edit) edits.set(key, edit);
  else edits.delete(key);
}

/** Whether the user was writing in one of the editors when the page was removed. */
export function isEditing(sessionId: string): boolean {
  return [...conversationState(sessionId).edits.values()].some(({ hasFocus }) => hasFocus);
}

let switchedAt = Number.NEGATIVE_INFINITY;

/** Whether a page is removed because the layout changes. `wasSplit` is the layout that mounted it. */
export function isLayoutSwitch(wasSplit: boolean): boolean {
  if (isSplitShellNow() !== wasSplit) switchedAt = performance.now();
  return performance.now() - switchedAt < LAYOUT_SWITCH_MS;
}
