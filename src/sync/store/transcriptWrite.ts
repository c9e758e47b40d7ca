/**
 * What one write does to a session's resident transcript: records and permission answers become messages, these join the
 * window, and the window is laid out as the rows of the chat.
 */
import { inLedgerOrder } from '@/utils/ledgerOrder';
import { plainDataEqual } from '@/utils/plainDataEqual';
import {
  buildTimelineChatItems,
  collectTurnFinalAgentTextIds,
  reconcileTimelineChatItems,
} from '../transcript/items/chatItems';
import { selectIncrementalTimelineWindow } from '../transcript/items/incrementalWindow';
import { mergeDisplayMessages, reconcileRowIdentity } from '../transcript/items/mergeMessages';
import {
  canonicalIdsOf,
  isStoredMessage,
  selectTimelineWindow,
  type TimelineWindow,
} from '../transcript/items/timelineWindow';
import { stripCompletedToolDetails } from '../transcript/items/toolDetails';
import { isLoadedAfterWrite } from '../transcript/loadRules/transcriptFreshness';
import type { NormalizedMessage } from '../transcript/records/normalizedMessage';
import { reducer } from '../transcript/reducer/messageReducer';
import { hydratePlanSnapshot } from '../transcript/reducer/planSnapshot';
import { compactReducerStateToMessages } from '../transcript/reducer/reducerCompaction';
import type { DisplayMessage, ReducerState } from '../transcript/reducer/reducerTypes';
import type { UpsertMessagesOptions, UpsertMessagesResult } from './actionTypes';
import { createEmptySessionMessages } from './emptyRecords';
import type { OlderEnd, Session, SessionMessages } from './types';

export function writeTranscriptMessages(
  resident: SessionMessages | undefined,
  session: Session | undefined,
  records: readonly NormalizedMessage[],
  options: UpsertMessagesOptions & Pick<WindowOptions, 'readRowIds'>,
  now: number,
): { transcript: SessionMessages; result: UpsertMessagesResult } {
  const current = resident ?? createEmptySessionMessages();
  const startsAnew = options.source === 'network' && options.isFirstPage === true;
  const base = { ...(startsAnew ? withoutMessages(current) : current), ...options.olderEnd };

  const isLive = !options.pageBoundary;
  const taken = isLive ? records.filter((record) => !liesBeforeWindow(base, record)) : records;
  const reduced = reducer(base.reducerState, taken, session?.agentState ?? null);
  settlePlan(base.reducerState, current, options);
  return {
    transcript: {
      ...showMessages(base, current, reduced.messages, options),
      isLoaded: isLoadedAfterWrite(base),
      // A live record doesn't make up for what a placeholder lacks.
      isCachePlaceholder: options.source ? options.source === 'cache' : base.isCachePlaceholder,
      liveWriteCount: base.liveWriteCount + (isLive ? 1 : 0),
      lastTouchedAt: now,
      lastReducerAgentStateVersion: session?.agentStateVersion ?? base.lastReducerAgentStateVersion ?? 0,
    },
    result: { changed: reduced.messages.map(({ id }) => id), hasReadyEvent: reduced.hasReadyEvent === true },
  };
}

/** Applies the answers to permission requests to the tool calls that requested them. */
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

/** The session's row with the token usage from its transcript. */
export function withTranscriptUsage(session: Session, { latestUsage }: ReducerState): Session {
  if (!latestUsage) return session;
  const contextTokens = session.contextTokens ?? latestUsage.contextSize;
  const isKnown = contextTokens === session.contextTokens && plainDataEqual(session.latestUsage, latestUsage);
  return isKnown ? session : { ...session, latestUsage: { ...latestUsage }, contextTokens };
}

/** The rows of the chat for these messages. Whatever equals the previous transcript keeps its identity. */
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

type WindowOptions = Pick<UpsertMessagesOptions, 'pageBoundary'> & {
  /** The rows at which somebody reads who doesn't follow the end. */
  readRowIds?: readonly string[];
  /** Between the window and what is written at the transcript's end, messages are missing. */
  isBehind?: boolean;
};

/** @param previous has the objects to reuse; it differs from the base when the transcript starts anew */
function showMessages(
  base: SessionMessages,
  previous: SessionMessages,
  shown: readonly DisplayMessage[],
  { pageBoundary, readRowIds, isBehind = base.hasNewerMessages && !pageBoundary }: WindowOptions = {},
): SessionMessages {
  const { messages: existing } = base;
  // Nobody reads the older pages any more for which the window has stopped following the end.
  const isEndFollowed = !pageBoundary && !isBehind && readRowIds?.length === 0;
  const direction = isEndFollowed ? 'latest' : base.windowDirection;
  const joining = isBehind ? shown.filter((message) => belongsToWindow(base, message)) : shown;
  const merged = reconcileRowIdentity(
    previous.messages,
    mergeDisplayMessages(existing, stripCompletedToolDetails(joining)),
  );
  const window =
    pageBoundary && !isBehind
      ? selectTimelineWindow(merged, direction)
      : selectIncrementalTimelineWindow({ existing, merged, direction });
  // The window then stays with the reader. Going to the end loads what came meanwhile.
  if (!isBehind && window.trimmedOlder && readRowIds?.some((id) => isCutOff(id, base, window))) {
    return showMessages({ ...base, hasNewerMessages: true }, previous, shown, { isBehind: true });
  }
  if (window.trimmedOlder || window.trimmedNewer || joining.length < shown.length) {
    compactReducerStateToMessages(base.reducerState, window.messages);
  }

  return {
    ...base,
    ...layOutMessages(previous, window.messages),
    windowDirection: direction,
    ...(window.trimmedOlder && olderEndOfCut(window)),
    newestRowId: isBehind && isShown(base.newestRowId, window) ? base.newestRowId : newestRowIdOf(window),
    // Only a transcript that starts again from its newest page has nothing missing after it.
    hasNewerMessages: base.hasNewerMessages || window.trimmedNewer,
  };
}

function isCutOff(rowId: string, { chatItems }: SessionMessages, { messages }: TimelineWindow): boolean {
  const row = chatItems.find(({ id }) => id === rowId);
  const last = row && 'messages' in row ? row.messages.at(-1) : row;
  return last !== undefined && !messages.some(({ id }) => id === last.id);
}

/**
 * A trimmed window begins at the oldest record that it contains completely, so that one that was cut apart is fetched again.
 */
function olderEndOfCut({ messages, residentCanonicalIds }: TimelineWindow): OlderEnd {
  const whole = messages.filter(isStoredMessage).filter(({ realID }) => residentCanonicalIds.has(realID));
  const [oldest] = whole;
  return {
    hasOlderMessages: true,
    oldestRowId: oldest?.realID ?? null,
    nextBeforeSeq: oldest?.seq ?? null,
    deliveredRowCount: canonicalIdsOf(whole).length,
  };
}

/** A catch-up repeats rows that were trimmed from the window. Put back, they would stand before a gap. */
function liesBeforeWindow(
  { nextBeforeSeq, reducerState }: SessionMessages,
  { id, seq }: NormalizedMessage,
): boolean {
  return (
    seq !== undefined && nextBeforeSeq !== null && seq < nextBeforeSeq && !reducerState.messageIds.has(id)
  );
}

function isShown(recordId: string | null, { messages }: TimelineWindow): boolean {
  return messages.some(({ realID }) => realID && realID === recordId);
}

function newestRowIdOf({ messages }: TimelineWindow): string | null {
  return messages.findLast(isStoredMessage)?.realID ?? null;
}

/** A message that the user has just sent is shown wherever the window is. */
function belongsToWindow(
  { messages, messagesMap, newestRowId }: SessionMessages,
  message: DisplayMessage,
): boolean {
  if (messagesMap.has(message.id) || message.meta?.deliveryState !== undefined) return true;
  const newest = messages.findLast(({ realID }) => realID && realID === newestRowId);
  return newest !== undefined && inLedgerOrder(message, newest) <= 0;
}

/** A transcript that starts anew keeps its plan, which may have been written long before its first page. */
function settlePlan(
  reducerState: ReducerState,
  { reducerState: { latestTodos: resident }, isCachePlaceholder }: SessionMessages,
  { plan, planAtRequestStart }: UpsertMessagesOptions,
): void {
  const reduced = reducerState.latestTodos;
  const latest = resident && (!reduced || reduced.timestamp < resident.timestamp) ? resident : reduced;
  if (plan === undefined) {
    reducerState.latestTodos = latest;
    return;
  }
  // The device's cached plan may have been shown while the page was loading.
  const isOutdated = isCachePlaceholder && (resident?.timestamp ?? 0) <= (plan?.timestamp ?? Infinity);
  const hasChangedMeanwhile =
    planAtRequestStart !== undefined && planAtRequestStart !== (resident ?? null) && !isOutdated;
  const candidate = hasChangedMeanwhile ? resident : latest;
  reducerState.latestTodos = hydratePlanSnapshot(candidate, plan, hasChangedMeanwhile) ?? {
    todos: [],
    timestamp: 0,
  };
}

function hasSameMembers(a: ReadonlySet<string>, b: ReadonlySet<string>): boolean {
  return a.size === b.size && [...a].every((member) => b.has(member));
}
