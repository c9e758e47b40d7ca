/**
 * What one write does to a session's resident transcript: records and permission answers become messages, these join the
 * window, and the window is laid out as the rows of the chat.
 */
import { plainDataEqual } from '../session/rowEquality';
import {
  buildTimelineChatItems,
  collectTurnFinalAgentTextIds,
  reconcileTimelineChatItems,
} from '../transcript/items/chatItems';
import { selectIncrementalTimelineWindow } from '../transcript/items/incrementalWindow';
import { mergeDisplayMessages, reconcileRowIdentity } from '../transcript/items/mergeMessages';
import {
  canonicalIdsOf,
  mergeCanonicalIdTally,
  nextOlderCanonicalOffset,
  selectTimelineWindow,
} from '../transcript/items/timelineWindow';
import { stripCompletedToolDetails } from '../transcript/items/toolDetails';
import { isLoadedAfterWrite } from '../transcript/loadRules/transcriptFreshness';
import type { NormalizedMessage } from '../transcript/records/normalizedMessage';
import { reducer } from '../transcript/reducer/messageReducer';
import { hydratePlanSnapshot } from '../transcript/reducer/planSnapshot';
import { compactReducerStateToMessages } from '../transcript/reducer/reducerCompaction';
import type { DisplayMessage, LivePlan, ReducerState } from '../transcript/reducer/reducerTypes';
import type { UpsertMessagesOptions, UpsertMessagesResult } from './actionTypes';
import { createEmptySessionMessages } from './emptyRecords';
import type { Session, SessionMessages } from './types';

export function writeTranscriptMessages(
  held: SessionMessages | undefined,
  session: Session | undefined,
  records: readonly NormalizedMessage[],
  options: UpsertMessagesOptions,
  now: number,
): { transcript: SessionMessages; result: UpsertMessagesResult } {
  const current = held ?? createEmptySessionMessages();
  const startsAnew = options.source === 'network' && options.isFirstPage === true;
  const base = startsAnew ? withoutMessages(current) : current;

  const reduced = reducer(base.reducerState, records, session?.agentState ?? null);
  settlePlan(base.reducerState, current.reducerState.latestTodos, options);
  return {
    transcript: {
      ...showMessages(base, current, reduced.messages, options.pageBoundary),
      isLoaded: isLoadedAfterWrite(base),
      isCachePlaceholder: options.source === 'cache',
      lastTouchedAt: now,
      lastReducerAgentStateVersion: session?.agentStateVersion ?? base.lastReducerAgentStateVersion ?? 0,
    },
    result: { changed: reduced.messages.map(({ id }) => id), hasReadyEvent: reduced.hasReadyEvent === true },
  };
}

/** Brings the answers to permission requests to the tool calls that asked. */
export function reduceAgentStateIntoTranscript(
  transcript: SessionMessages,
  session: Session,
): SessionMessages {
  const { messages } = reducer(transcript.reducerState, [], session.agentState);
  return {
    ...showMessages(transcript, transcript, messages),
    lastReducerAgentStateVersion: session.agentStateVersion,
  };
}

/** The session's row with the token usage that its transcript tells. */
export function withTranscriptUsage(session: Session, { latestUsage }: ReducerState): Session {
  if (!latestUsage) return session;
  const contextTokens = session.contextTokens ?? latestUsage.contextSize;
  const isKnown = contextTokens === session.contextTokens && plainDataEqual(session.latestUsage, latestUsage);
  return isKnown ? session : { ...session, latestUsage: { ...latestUsage }, contextTokens };
}

/** The rows of the chat for these messages. Whatever is as in the previous transcript keeps its object. */
export function layOutMessages(previous: SessionMessages, messages: readonly DisplayMessage[]) {
  const turnFinalAgentTextIds = collectTurnFinalAgentTextIds(messages);
  return {
    messages,
    messagesMap: new Map(messages.map((message) => [message.id, message])),
    chatItems: reconcileTimelineChatItems(previous.chatItems, buildTimelineChatItems(messages)),
    turnFinalAgentTextIds: hasSameMembers(previous.turnFinalAgentTextIds, turnFinalAgentTextIds)
      ? previous.turnFinalAgentTextIds
      : turnFinalAgentTextIds,
  };
}

function withoutMessages({ taskLifecycle, lastReducerAgentStateVersion }: SessionMessages): SessionMessages {
  return { ...createEmptySessionMessages(), taskLifecycle, lastReducerAgentStateVersion };
}

/** @param previous holds the objects to keep; it differs from the base when the transcript starts anew */
function showMessages(
  base: SessionMessages,
  previous: SessionMessages,
  shown: readonly DisplayMessage[],
  pageBoundary = false,
): SessionMessages {
  const { messages: existing, windowDirection: direction } = base;
  // Between a window that lies further back and what is written at the transcript's end, messages are missing.
  const isBehind = base.hasNewerMessages && !pageBoundary;
  const joining = isBehind ? shown.filter((message) => belongsToWindow(base, message)) : shown;
  const merged = reconcileRowIdentity(
    previous.messages,
    mergeDisplayMessages(existing, stripCompletedToolDetails(joining)),
  );
  const window = pageBoundary
    ? { ...selectTimelineWindow(merged, direction), rewindowed: true }
    : selectIncrementalTimelineWindow({ existing, merged, direction, olderEdgeCut: base.hasOlderMessages });
  if (window.trimmedOlder || window.trimmedNewer || joining.length < shown.length) {
    compactReducerStateToMessages(base.reducerState, window.messages);
  }

  const canonicalIdTally = mergeCanonicalIdTally(base.canonicalIdTally, canonicalIdsOf(merged));
  const shownWindow = {
    ...base,
    ...layOutMessages(previous, window.messages),
    canonicalIdTally,
    hasOlderMessages: base.hasOlderMessages || window.trimmedOlder,
  };
  if (!window.rewindowed) return shownWindow;
  return {
    ...shownWindow,
    hasNewerMessages: isBehind || window.trimmedNewer,
    oldestSeq: nextOlderCanonicalOffset(canonicalIdTally, window.residentCanonicalIds),
  };
}

/** What the user has just sent is shown wherever the window lies. */
function belongsToWindow({ messages, messagesMap }: SessionMessages, message: DisplayMessage): boolean {
  const newestAt = messages.at(-1)?.createdAt ?? 0;
  return (
    messagesMap.has(message.id) || message.createdAt <= newestAt || message.meta?.deliveryState !== undefined
  );
}

/** A transcript that starts anew keeps its plan, which may have been told long before its first page. */
function settlePlan(
  reducerState: ReducerState,
  resident: LivePlan | undefined,
  { plan, planAtRequestStart }: UpsertMessagesOptions,
): void {
  const reduced = reducerState.latestTodos;
  const latest = resident && (!reduced || reduced.timestamp < resident.timestamp) ? resident : reduced;
  if (plan === undefined) {
    reducerState.latestTodos = latest;
    return;
  }
  const hasChangedMeanwhile = planAtRequestStart !== undefined && planAtRequestStart !== (resident ?? null);
  const candidate = hasChangedMeanwhile ? resident : latest;
  reducerState.latestTodos = hydratePlanSnapshot(candidate, plan, hasChangedMeanwhile) ?? {
    todos: [],
    timestamp: 0,
  };
}

function hasSameMembers(a: ReadonlySet<string>, b: ReadonlySet<string>): boolean {
  return a.size === b.size && [...a].every((member) => b.has(member));
}
