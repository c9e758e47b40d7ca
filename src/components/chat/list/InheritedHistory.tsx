/** Another session's messages above a conversation's own, to read only: a fork's parent, or an earlier segment. */
import { type ReactElement, useEffect, useState } from 'react';
import { useKeyedLoad } from '@/loading/useKeyedLoad';
import { machineGetSession } from '@/sync/ops/sessionLists';
import { continuationDividerKey } from '@/sync/personas/startFresh';
import type { Metadata } from '@/sync/session/sessionMetadata';
import { useSessionMetadata } from '@/sync/store/sessionHooks';
import { storage, useStorage } from '@/sync/store/storage';
import { useSessionMessages } from '@/sync/store/transcriptHooks';
import { sync } from '@/sync/sync';
import { buildTimelineChatItems, type ChatItem } from '@/sync/transcript/items/chatItems';
import { isToolImageStrip } from '@/sync/transcript/items/toolGroup';
import { pinTranscriptMemory, unpinTranscriptMemory } from '@/sync/transcript/loadRules/liveSubscription';
import { releaseToolGroupDetails } from '@/sync/transcriptLoader/toolGroupDetails';
import { t } from '@/text';
import { pause } from '@/utils/pause';
import { ToolImageStripView } from '../images/ToolImageStripView';
import { MessageView } from '../message/MessageView';
import { isToolGroupItem } from './buildChatRows';
import { segmentNeedsReload, wobbaImItems } from './chatRows';
import { cutInheritedMessages } from './earlierSegments';
import { ListDivider, ListNote } from './ListNotes';
import { RowBoundary } from './RowBoundary';
import { ToolGroupDetails, ToolGroupHeader } from './ToolGroupRow';

/**
 * A pause also follows the last failed attempt, so a session that never arrives takes 800 + 1600 +
 * 2400 = 4800 ms beyond the requests themselves.
 */
const FETCH_ATTEMPTS = 3;
/** Multiplied by the number of the failed attempt. */
const FETCH_RETRY_MS = 800;

type InheritedHistoryProps = {
  parentThreadId: string;
  /**
   * Everything after this message is cut off. With null, or an id that no message has, the whole
   * history is kept.
   */
  forkPointMessageId?: string | null;
  /** "before" leaves the fork point itself out. */
  forkPointBoundary?: string | null;
  /**
   * Stands below the last inherited row in place of the default divider. It is not shown while a
   * note, or nothing, takes the place of the history.
   */
  divider?: ReactElement;
  /** The machine from which the session is fetched if the store doesn't have it. */
  machineId?: string | null;
  /** The history is an earlier segment, not a fork's parent. */
  continuation?: boolean;
  /**
   * Leaves out the agent's plan updates, except those that wait for the user's permission.
   */
  compact: boolean;
};

/**
 * The load returns nothing to this component: it fills the store, and the hooks below render the
 * messages from there. Hence the order of the returns: a loading note, then an empty result, then
 * the rows.
 */
export function InheritedHistory(props: InheritedHistoryProps) {
  const { parentThreadId, forkPointMessageId, forkPointBoundary, divider, machineId, continuation, compact } =
    props;
  useLoadedSegment(parentThreadId, machineId);
  const { messages, isLoaded, relayError } = useSessionMessages(parentThreadId);
  const metadata = useSessionMetadata(parentThreadId);
  const cut = cutInheritedMessages(messages, forkPointMessageId, forkPointBoundary);

  // Messages that the store already holds are shown at once, even if the transcript doesn't count
  // as loaded.
  if (!isLoaded && messages.length === 0)
    return <ListNote loading text={t('thread.inheritedHistoryLoading')} />;
  // Empty for a parent without messages, but also for a fork "before" the very first one. Only a
  // session that was not found gets a note; otherwise nothing is rendered, not even the divider.
  if (cut.length === 0) {
    const unavailable = continuation
      ? 'thread.continuationUnavailable'
      : 'thread.inheritedHistoryUnavailable';
    return relayError === 'session_not_found' ? <ListNote text={t(unavailable)} /> : null;
  }
  // Grouped after the cut, so that no tool group contains steps from beyond the fork point.
  const items = buildTimelineChatItems(cut);
  return (
    <>
      {(compact ? wobbaImItems(items) : items).map((item) => (
        <RowBoundary key={item.id} content={item}>
          <InheritedRow item={item} sessionId={parentThreadId} metadata={metadata} />
        </RowBoundary>
      ))}
      {divider ?? <InheritedHistoryDivider />}
    </>
  );
}

export function InheritedHistoryDivider() {
  return <ListDivider text={t('thread.inheritedHistoryDivider')} />;
}

/**
 * `fresh` wins over the kind that is recorded in the segment's metadata. Without it, the kind is
 * undefined as long as the store has no metadata for the segment.
 */
export function ContinuationDivider({ segmentId, fresh = false }: { segmentId: string; fresh?: boolean }) {
  const kind = useSessionMetadata(segmentId)?.continuedByKind;
  return <ListDivider text={t(continuationDividerKey(fresh ? 'fresh' : kind))} />;
}

function InheritedRow({
  item,
  ...session
}: {
  item: ChatItem;
  sessionId: string;
  metadata: Metadata | null;
}) {
  const [expanded, setExpanded] = useState(false);
  // Strips and groups are ruled out first, so that what remains is a plain message, which
  // MessageView takes.
  if (isToolImageStrip(item)) return <ToolImageStripView strip={item} sessionId={session.sessionId} />;
  if (!isToolGroupItem(item)) return <MessageView {...session} message={item} />;
  const toggle = () => {
    // Only collapsing releases the details; expanding mounts ToolGroupDetails, which asks for them
    // itself.
    if (expanded) releaseToolGroupDetails();
    setExpanded(!expanded);
  };
  return (
    <>
      <ToolGroupHeader group={item} expanded={expanded} onToggle={toggle} />
      {expanded && <ToolGroupDetails {...session} group={item} />}
    </>
  );
}

function useLoadedSegment(sessionId: string, machineId: string | null | undefined): void {
  const isKnown = useStorage((state) => state.sessions.has(sessionId));
  // Only the boolean leaves the selector. The object built inside is new on every call and would
  // never equal the previous one.
  const needsReload = useStorage((state) => {
    const transcript = state.sessionMessages.get(sessionId);
    return segmentNeedsReload(
      transcript ? { ...transcript, messageCount: transcript.messages.length } : null,
    );
  });

  // React runs effects in the order of their hooks, so the transcript is pinned before any effect
  // of the load below. The cleanup unpins the id that was pinned, also when `sessionId` changes.
  useEffect(() => {
    pinTranscriptMemory(sessionId);
    return () => unpinTranscriptMemory(sessionId);
  }, [sessionId]);

  // Part of the key is `needsReload`, so that a transcript that was emptied is loaded again.
  useKeyedLoad(
    [sessionId, machineId, isKnown, needsReload],
    (_key, { signal }) => loadSegment(sessionId, machineId, signal),
    { deadlineMs: null },
  );
}

/**
 * Makes sure that the store has the session, then starts loading its transcript. That load isn't
 * awaited: this promise settles earlier, and the messages arrive through the store.
 */
async function loadSegment(
  sessionId: string,
  machineId: string | null | undefined,
  signal: AbortSignal,
): Promise<void> {
  // A function, since the store is read again after the fetch. Without a machine it is false, so
  // nothing is fetched and nothing is thrown.
  const isMissing = () => !!machineId && !storage.getState().sessions.has(sessionId);
  if (machineId && isMissing()) await fetchSession(machineId, sessionId, signal);
  if (signal.aborted) return;
  // A transcript whose last load left an error is refreshed; any other takes the usual way for a
  // pinned segment.
  const hasFailed = !!storage.getState().sessionMessages.get(sessionId)?.relayError;
  if (hasFailed) void sync.refreshTranscript(sessionId);
  else sync.loadPinnedHistorySegment(sessionId);
  // The load must fail, so that it runs again when the machine is back.
  if (isMissing()) throw new Error(`The machine did not return ${sessionId}`);
}

/** The session lists leave earlier segments out. */
async function fetchSession(machineId: string, sessionId: string, signal: AbortSignal): Promise<void> {
  for (let attempt = 1; attempt <= FETCH_ATTEMPTS && !signal.aborted; attempt++) {
    // A failure shows when the transcript is loaded, which comes next.
    const session = await machineGetSession(machineId, sessionId).catch(() => null);
    // The request doesn't get the signal, so an answer may come after the abort. It must not reach
    // the store then.
    if (signal.aborted) return;
    if (session) return storage.getState().applySessions([session]);
    await pause(FETCH_RETRY_MS * attempt, signal);
  }
}
