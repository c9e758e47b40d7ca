/** Fallbacks for missing records. Each is a constant, so that a selector that falls back to it returns a stable value. */
import type { Submission } from '../submissions/submissions';
import type { ChatItem } from '../transcript/items/chatItems';
import { createReducer } from '../transcript/reducer/messageReducer';
import type { DisplayMessage } from '../transcript/reducer/reducerTypes';
import type { Session, SessionArtifact, SessionMessages } from './types';

/**
 * One instance stands in wherever a record of its kind is missing, so an item pushed into it would
 * show up in all those places at once. The readonly types rule this out when compiling; nothing is
 * frozen when the code runs.
 */
export const EMPTY_MESSAGES: readonly DisplayMessage[] = [];
export const EMPTY_CHAT_ITEMS: readonly ChatItem[] = [];
export const EMPTY_SUBMISSIONS: readonly Submission[] = [];
export const EMPTY_ARTIFACTS: readonly SessionArtifact[] = [];
export const EMPTY_ARTIFACT_CALLS: ReadonlyMap<string, readonly string[]> = new Map();
export const EMPTY_SESSIONS: readonly Session[] = [];
export const EMPTY_MACHINE_IDS: readonly string[] = [];
export const EMPTY_FINAL_TEXT_IDS: ReadonlySet<string> = new Set();

/** The transcript of a session of which nothing is known yet. */
export function createEmptySessionMessages(): SessionMessages {
  // The lists and the id set are the shared constants, but `messagesMap` and `taskLifecycle` are
  // new maps at each call, so entries written for one session can't appear in another. Two results
  // are therefore never the same object: a selector that called this as its fallback would return
  // a new value each time.
  return {
    messages: EMPTY_MESSAGES,
    messagesMap: new Map(),
    chatItems: EMPTY_CHAT_ITEMS,
    turnFinalAgentTextIds: EMPTY_FINAL_TEXT_IDS,
    reducerState: createReducer(),
    taskLifecycle: new Map(),
    isLoaded: false,
    hasOlderMessages: false,
    hasNewerMessages: false,
    windowDirection: 'latest',
    isLoadingOlder: false,
    oldestRowId: null,
    newestRowId: null,
    nextBeforeSeq: null,
    deliveredRowCount: 0,
    ledgerEpoch: null,
    isRewritten: false,
    liveWriteCount: 0,
    isCachePlaceholder: false,
    lastTouchedAt: 0,
    isSyncing: false,
    inflightFetches: 0,
    relayError: null,
    lastNetworkLoadAt: 0,
    networkLoadListWatermark: null,
  };
}
