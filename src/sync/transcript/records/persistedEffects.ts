/**
 * Applies what a transcript's records say about their session, apart from the conversation: whether the agent works,
 * how its tasks stand, what it suggests, how full its context is. A page's effects are gathered first and written once.
 */
import { withEntry } from '@/utils/mapEntries';
import { sessionRowChanged } from '../../session/rowEquality';
import {
  type ActivityDelta,
  reduceSessionActivity,
  type SessionActivity,
} from '../../session/sessionActivity';
import { enginePort } from '../../store/enginePort';
import { getSessionLiveStream, storage } from '../../store/storage';
import type { Session, SessionArtifact, TaskLifecycleEntry } from '../../store/types';
import { type LiveStreamEvent, reduceLiveStream } from '../live/liveStream';
import { clearLiveText } from '../live/liveTypewriter';
import type { UsageSnapshot } from '../reducer/reducerTypes';
import type { RawRecord } from './rawRecord';
import {
  type ContextUsage,
  collapsePersistedUsageUpdates,
  extractTaskLifecycleEntry,
  isStaleUsage,
  mergePersistedSessionArtifact,
  normalizeContextUsagePayload,
  normalizePromptSuggestions,
  normalizeTokenCountPayload,
  persistedSessionArtifact,
  type UsageUpdate,
} from './recordReaders';

type CanonicalLiveDelta = Extract<LiveStreamEvent, { kind: 'canonical-message' | 'canonical-thinking' }>;

export type ReplayAccumulator = {
  /**
   * The session after the records so far. Null if it is unknown, or if the records are too old to change its current
   * state.
   */
  session:
    | (SessionActivity & Pick<Session, 'createdAt' | 'updatedAt' | 'metadata' | 'promptSuggestions'>)
    | null;
  lifecycleEntries: TaskLifecycleEntry[];
  artifacts: SessionArtifact[];
  activityDeltas: ActivityDelta[];
  /** What the last turn boundary does to the live text. */
  liveAction: 'clear' | 'stream-start' | null;
  canonicalLiveDeltas: CanonicalLiveDelta[];
  usageUpdates: UsageUpdate[];
};

/** @param fromHistory newer records exist, so that these don't change the session's current state */
export function startReplay(sessionId: string, fromHistory = false): ReplayAccumulator {
  const session = fromHistory ? undefined : storage.getState().sessions.get(sessionId);
  return {
    session: session ? { ...session } : null,
    lifecycleEntries: [],
    artifacts: [],
    activityDeltas: [],
    liveAction: null,
    canonicalLiveDeltas: [],
    usageUpdates: [],
  };
}

/** Without an accumulator the effects are written at once. `at` is the record's time. */
export function applyPersistedSessionEffects(
  sessionId: string,
  record: RawRecord,
  at: number,
  accumulator?: ReplayAccumulator,
): void {
  const gathered = accumulator ?? startReplay(sessionId);
  const task = extractTaskLifecycleEntry(record, at);
  if (task) gathered.lifecycleEntries.push(task);
  gatherArtifactAndUsage(sessionId, record, at, gathered);
  gatherNews(sessionId, newsOf(record), at, gathered, !!accumulator);
  if (!accumulator) flushPersistedReplayEffects(sessionId, gathered);
}

function gatherArtifactAndUsage(
  sessionId: string,
  { role, content }: RawRecord,
  at: number,
  { artifacts, usageUpdates }: ReplayAccumulator,
): void {
  if (role !== 'agent' || content.type !== 'acp') return;
  const { data } = content;
  switch (data.type) {
    case 'session-artifact': {
      const artifact = persistedSessionArtifact(sessionId, data);
      if (artifact) artifacts.push(artifact);
      break;
    }
    case 'token_count': {
      const usage = normalizeTokenCountPayload(data, at);
      if (usage) usageUpdates.push({ kind: 'token-count', usage });
      break;
    }
    case 'context_usage': {
      const usage = normalizeContextUsagePayload(data, at);
      if (usage) usageUpdates.push({ kind: 'context-usage', usage });
      break;
    }
  }
}

/** What a record says about the moment at which it was written. */
type News = {
  activity?: Exclude<ActivityDelta['kind'], 'heartbeat'>;
  suggestions?: string[];
  live?: 'clear' | 'stream-start' | CanonicalLiveDelta;
};

const TURN_START: News = { activity: 'turn-start', suggestions: [], live: 'stream-start' };
const TURN_END: News = { activity: 'turn-end', live: 'clear' };

const NEWS_OF_STATE: ReadonlyMap<string, News> = new Map<string, News>([
  ['running', { activity: 'turn-start' }],
  ['compressing', { activity: 'compressing' }],
  ['requires_action', { activity: 'requires-action', live: 'clear' }],
  ['idle', TURN_END],
]);

function newsOf({ role, content }: RawRecord): News {
  if (role !== 'agent') return {};
  if (content.type === 'codex') return newsOfTurnBound(content.data.type);
  if (content.type !== 'acp') return {};
  const { data } = content;
  switch (data.type) {
    case 'session-state':
      return NEWS_OF_STATE.get(data.state) ?? {};
    case 'error':
      return data.recoverable ? {} : TURN_END;
    case 'prompt-suggestion':
      return { suggestions: normalizePromptSuggestions(data.suggestions) };
    case 'message':
      return {
        live: { kind: 'canonical-message', messageId: typeof data.id === 'string' ? data.id : undefined },
      };
    case 'thinking':
      return { live: { kind: 'canonical-thinking' } };
    default:
      return newsOfTurnBound(data.type);
  }
}

function newsOfTurnBound(type: string): News {
  if (type === 'task_started') return TURN_START;
  return type === 'task_complete' || type === 'turn_aborted' ? TURN_END : {};
}

function gatherNews(
  sessionId: string,
  { activity, suggestions, live }: News,
  at: number,
  gathered: ReplayAccumulator,
  isPage: boolean,
): void {
  const { session } = gathered;
  if (!session || isInherited(session, at)) return;
  session.updatedAt = Math.max(session.updatedAt, at);

  const isBeforeRunningTurn = session.thinking && at < session.thinkingAt;
  if (!isBeforeRunningTurn) {
    if (suggestions) session.promptSuggestions = suggestions;
    if (typeof live === 'object') gathered.canonicalLiveDeltas.push(live);
    else if (live) {
      const isStreaming = live === 'stream-start' && isStreamingTurn(sessionId, session, at, isPage);
      gathered.liveAction = isStreaming ? null : live;
      // What was finished before belongs to an earlier turn than the streamed text.
      gathered.canonicalLiveDeltas = [];
    }
  }

  if (activity) {
    const delta = { kind: activity, at };
    gathered.activityDeltas.push(delta);
    Object.assign(session, reduceSessionActivity(session, delta));
  }
}

/** A fork begins with records of its parent. They may end within a turn, which the fork's own agent never works on. */
function isInherited({ metadata, createdAt }: Pick<Session, 'metadata' | 'createdAt'>, at: number): boolean {
  return metadata?.contextSnapshot?.visibleHistoryMaterialized === true && at < createdAt;
}

/**
 * True if the turn that started then is streaming. Its start, read again, must not clear the streamed text. Whoever opens
 * the session in the middle of a turn may have its words before the page with its start.
 */
function isStreamingTurn(
  sessionId: string,
  { thinking, thinkingAt }: SessionActivity,
  at: number,
  isPage: boolean,
): boolean {
  const isKnownTurn = thinking ? thinkingAt === at : isPage;
  return isKnownTurn && getSessionLiveStream(sessionId)?.active === true;
}

export function flushPersistedReplayEffects(sessionId: string, gathered: ReplayAccumulator): void {
  const { session, activityDeltas, artifacts, liveAction } = gathered;
  const store = storage.getState();
  const current = store.sessions.get(sessionId);
  if (current && session) {
    // The activity is written by its deltas below, which also clear the mark of a failed turn.
    const { updatedAt, promptSuggestions } = session;
    const isNews = updatedAt !== current.updatedAt || promptSuggestions !== current.promptSuggestions;
    if (isNews) store.applySessions([{ ...current, updatedAt, promptSuggestions }]);
  }

  store.applyTaskLifecycles(sessionId, gathered.lifecycleEntries);
  store.applySessionActivities(sessionId, activityDeltas);
  if (activityDeltas.some(({ kind }) => kind === 'turn-end')) enginePort.invalidatePendingQueue(sessionId);

  store.recordSessionArtifactCalls(sessionId, artifacts);
  const currentArtifacts = store.sessionArtifacts.get(sessionId) ?? [];
  const merged = artifacts.reduce(mergePersistedSessionArtifact, currentArtifacts);
  if (merged !== currentArtifacts) store.applySessionArtifacts(sessionId, merged);

  if (liveAction === 'clear') clearLiveText(sessionId, 'canonical');
  else if (liveAction === 'stream-start') store.applyLiveStream(sessionId, { kind: liveAction });
  else replaceLiveText(sessionId, gathered.canonicalLiveDeltas);

  for (const update of collapsePersistedUsageUpdates(gathered.usageUpdates)) {
    if (update.kind === 'token-count') applyTokenCountToSession(sessionId, update.usage);
    else applyContextUsageToSession(sessionId, update.usage);
  }
}

/** Replaces streamed text by finished messages: of a whole page, at most one message and one thought do so. */
function replaceLiveText(sessionId: string, canonicalLiveDeltas: readonly CanonicalLiveDelta[]): void {
  const live = getSessionLiveStream(sessionId);
  if (!live) return;
  for (const kind of ['canonical-message', 'canonical-thinking']) {
    const delta = canonicalLiveDeltas.find(
      (candidate) => candidate.kind === kind && reduceLiveStream(live, candidate, 0) !== live,
    );
    if (delta) storage.getState().applyLiveStream(sessionId, delta);
  }
}

export function applyTokenCountToSession(sessionId: string, usage: UsageSnapshot): void {
  if (isStaleUsage(latestUsageOf(sessionId), usage)) return;
  writeUsage(sessionId, usage, { contextTokens: usage.contextSize });
}

/** `usage` has no token counts of single requests, so that the last ones stay. */
export function applyContextUsageToSession(sessionId: string, usage: ContextUsage): void {
  const current = latestUsageOf(sessionId);
  if (isStaleUsage(current, usage)) return;
  const { timestamp, ...context } = usage;
  const { inputTokens = 0, outputTokens = 0, cacheCreation = 0, cacheRead = 0 } = current ?? {};
  const contextSize = context.contextTokens;
  const latestUsage = { inputTokens, outputTokens, cacheCreation, cacheRead, contextSize, timestamp };
  writeUsage(sessionId, latestUsage, context);
}

function latestUsageOf(sessionId: string): UsageSnapshot | undefined {
  const { sessions, sessionMessages } = storage.getState();
  return sessionMessages.get(sessionId)?.reducerState.latestUsage ?? sessions.get(sessionId)?.latestUsage;
}

function writeUsage(
  sessionId: string,
  latestUsage: UsageSnapshot,
  context: Pick<Session, 'contextTokens' | 'contextWindowTokens' | 'autoCompactTokenLimit'>,
): void {
  const { sessions, sessionMessages } = storage.getState();
  const current = sessions.get(sessionId);
  if (!current) return;
  // The reducer's state is mutated: the next messages continue from this usage.
  const transcript = sessionMessages.get(sessionId);
  if (transcript) transcript.reducerState.latestUsage = { ...latestUsage };
  const session = { ...current, ...context, latestUsage };
  if (sessionRowChanged(current, session))
    storage.setState({ sessions: withEntry(sessions, sessionId, session) });
}
