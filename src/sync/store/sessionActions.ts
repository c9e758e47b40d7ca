/** Store actions for session rows: for what machines report, and for what the user chooses. */

import { shallow } from 'zustand/shallow';
import { withEntry, withoutEntry } from '@/utils/mapEntries';
import { plainDataEqual } from '@/utils/plainDataEqual';
import { saveChangedSession } from '../cache/sessionListCache';
import { sessionRowChanged } from '../session/rowEquality';
import { reduceSessionActivitySequence } from '../session/sessionActivity';
import { isSessionActive } from '../session/sessionPresentation';
import { getThreadVisibility } from '../session/threadSurface';
import { sessionVisibilityGuard } from '../session/visibilityGuard';
import { deleteMessageEdits, saveQueuedMessages, watchSessionDrafts } from '../settings/persistence';
import { dropUnsentTexts } from '../submissions/unsentTexts';
import type { SessionActions, StorageGet, StorageSet } from './actionTypes';
import { enginePort } from './enginePort';
import { mergeSessionRow, withNewestRecords } from './mergeSessionRow';
import { forgetChoices, loadSeeds, rememberChoice, type SessionSeed } from './preferenceSeeds';
import { reduceAgentStateIntoTranscript, withTranscriptUsage } from './transcriptWrite';
import type { IncomingSession, RuntimeChoices, Session, SessionMessages, StorageState } from './types';

/**
 * Read-only view of the rows, used both for the rows in the store and for the snapshot from when a
 * request started.
 */
type SessionRows = ReadonlyMap<string, Session>;

export function createSessionActions(set: StorageSet, get: StorageGet): SessionActions {
  // Applies a partial change to a row that is already in the store. An unknown id is ignored, so a
  // late change can't bring a deleted session back. When sessionRowChanged finds no difference
  // nothing is written, and the store's subscribers aren't run.
  function changeSession(sessionId: string, change: Partial<Session>): void {
    const current = get().sessions.get(sessionId);
    if (!current) return;
    const session = { ...current, ...change };
    if (!sessionRowChanged(current, session)) return;
    set(({ sessions }) => ({ sessions: withEntry(sessions, sessionId, session) }));
  }

  // Changes the row first and then hands the row, as the store now has it, to rememberChoice. That
  // happens even if the value was already the current one; for an unknown session nothing is
  // remembered.
  function choose<Choice extends keyof SessionSeed>(
    sessionId: string,
    choice: Choice,
    value: Session[Choice],
  ): void {
    changeSession(sessionId, { [choice]: value });
    const session = get().sessions.get(sessionId);
    if (session) rememberChoice(choice, session);
  }

  // Like choose, but also notes which value the user replaced, and caches the row.
  function chooseRuntime<Choice extends keyof RuntimeChoices>(
    sessionId: string,
    choice: Choice,
    value: Session[Choice],
  ): void {
    const current = get().sessions.get(sessionId);
    if (current && current[choice] !== value) {
      // The first replaced value is kept through further changes: going from 'a' to 'b' and then
      // to 'c' leaves 'a' here, not 'b'.
      const replaced = current.replacedChoices?.[choice] ?? current[choice];
      changeSession(sessionId, { replacedChoices: { ...current.replacedChoices, [choice]: replaced } });
    }
    choose(sessionId, choice, value);
    cacheChanged(sessionId);
  }

  // Reads the row from the store, so it has to be called after the change that is to be cached.
  function cacheChanged(sessionId: string): void {
    const session = get().sessions.get(sessionId);
    if (session) saveChangedSession(session);
  }

  // A message that another window sends must not stay in this one's composer.
  watchSessionDrafts((drafts) => {
    const { sessions } = get();
    // A session that has no entry in the drafts counts as having a null draft, so a draft cleared
    // elsewhere is cleared here too. Undefined and null are treated alike, which keeps rows
    // without a draft from being rewritten.
    const changed = [...sessions].flatMap(([id, session]) => {
      const draft = drafts[id] ?? null;
      return draft === (session.draft ?? null) ? [] : [[id, { ...session, draft }] as const];
    });
    // One write for all changed rows. It bypasses choose, which would save again what has just
    // come from storage.
    if (changed.length > 0) set({ sessions: withEntries(sessions, new Map(changed)) });
  });

  /** Returns the rows that differ from the current ones, and the pushed rows that are older by their versions. */
  function mergeRows(
    current: SessionRows,
    incoming: readonly IncomingSession[],
    rowsAtRequestStart: SessionRows | undefined,
  ): { changed: Map<string, Session>; doubtful: IncomingSession[] } {
    const changed = new Map<string, Session>();
    const doubtful: IncomingSession[] = [];
    // Loaded at the first row that the store doesn't have, and then shared by the rest of the
    // list. A list of known sessions never loads the seeds.
    let seedOf: ReturnType<typeof loadSeeds> | undefined;
    let isRestored = false;
    for (const row of incoming) {
      // True only for a requested list that names a session which was absent when the request
      // began. For pushed rows the lookup gives undefined, not false. It must come before the
      // guard is asked, so that accepts can take the report into account.
      if (rowsAtRequestStart?.has(row.id) === false) sessionVisibilityGuard.noteReported(row.id);
      if (!sessionVisibilityGuard.accepts(row.id)) {
        // A pushed row may be an old one that was held up, so the machine is asked whether the session is back.
        isRestored ||=
          !rowsAtRequestStart &&
          sessionVisibilityGuard.mayBeRestored(row.id) &&
          !getThreadVisibility(row).archived;
        // The refused row is dropped even when the session may be back; the refresh after the loop
        // is what asks for it again.
        continue;
      }
      if (isClaimedByOther(get().machines, current.get(row.id), row)) continue;
      // A list may name a session twice: the later row wins, and is merged into the row from before the list.
      const currentRow = current.get(row.id);
      if (!currentRow) seedOf ??= loadSeeds();
      // Getting the same object back means that the incoming row was taken as it is. Another
      // object means that something of the current row was kept, which the next line treats as
      // doubt about a pushed row.
      const newest = currentRow ? withNewestRecords(currentRow, row, rowsAtRequestStart) : row;
      if (newest !== row && !rowsAtRequestStart) doubtful.push(row);
      const merged = mergeSessionRow(currentRow, newest, currentRow ? undefined : seedOf?.(row.id));
      if (!currentRow || sessionRowChanged(currentRow, merged)) {
        changed.set(row.id, merged);
      } else {
        // An earlier row for the same session may have left a change here. If the last one equals
        // the current row, that change must go, or the earlier row would win.
        changed.delete(row.id);
        // Written in place: the row and the map keep their identity, so a new activeAt alone draws
        // nothing again.
        currentRow.activeAt = merged.activeAt;
      }
    }
    if (isRestored) enginePort.refreshSessions();
    return { changed, doubtful };
  }

  return {
    // Rows are merged first, then agent states are reduced into the resident transcripts, and both
    // results reach the store in one write. Without rowsAtRequestStart the rows count as pushed.
    applySessions: (incoming, rowsAtRequestStart) => {
      const current = get();
      const { changed: rows, doubtful } = mergeRows(current.sessions, incoming, rowsAtRequestStart);
      const transcripts = new Map<string, SessionMessages>();
      const requestedTools: string[] = [];
      const voiceSessionId = enginePort.getCurrentRealtimeSessionId();

      for (const { id, agentStateVersion } of incoming) {
        const currentRow = current.sessions.get(id);
        // Rows that mergeRows refused or found unchanged are visited too; for them the current row
        // is used.
        const session = rows.get(id) ?? currentRow;
        const transcript = current.sessionMessages.get(id);
        // The last condition handles a session that is named twice: its merged row is already
        // final, so reducing it once is enough.
        if (!session?.agentState || !transcript || transcripts.has(id)) continue;
        // Older machines send no versions.
        const isSame =
          session.agentStateVersion === (transcript.lastReducerAgentStateVersion ?? 0) &&
          (typeof agentStateVersion === 'number' ||
            plainDataEqual(session.agentState, currentRow?.agentState));
        // With a version in the incoming row, equal numbers suffice: a row at 7 and a transcript
        // last reduced at 7 are skipped. Without one, the state must also equal the previous
        // state. A transcript that was never reduced counts as version 0.
        if (isSame) continue;

        if (id === voiceSessionId) requestedTools.push(...newlyRequestedTools(currentRow, session));
        const written = reduceAgentStateIntoTranscript(transcript, session);
        transcripts.set(id, written);
        const withUsage = withTranscriptUsage(session, written.reducerState);
        // Can add a row that mergeRows left out, so it has to happen before the new sessions map
        // is built.
        if (withUsage !== session) rows.set(id, withUsage);
      }

      const sessions = withEntries(current.sessions, rows);
      const sessionMessages = withEntries(current.sessionMessages, transcripts);
      // withEntries returns the very same map when there is nothing to add, so comparing
      // identities is enough to avoid an empty write.
      if (sessions !== current.sessions || sessionMessages !== current.sessionMessages) {
        set({ sessions, sessionMessages });
      }
      // These calls come after the write, so whatever they read from the store already includes
      // the new rows.
      for (const row of doubtful) enginePort.settlePushedSession(row);
      for (const tool of requestedTools) {
        enginePort.sendVoiceText(`The agent is requesting permission to use the ${tool} tool`);
      }
    },

    // Archiving keeps what the user has written but not sent: the draft, the unsent texts and the
    // message edits. Queued messages are emptied in both cases.
    deleteSession: (sessionId, { isArchived = false } = {}) => {
      enginePort.clearToolGroupDetailsForSession(sessionId);
      forgetChoices(sessionId, { keepsDraft: isArchived });
      if (!isArchived) {
        dropUnsentTexts(sessionId);
        deleteMessageEdits(sessionId);
      }
      saveQueuedMessages(sessionId, []);
      const current = get();
      const rest = {
        sessions: withoutEntry(current.sessions, sessionId),
        sessionMessages: withoutEntry(current.sessionMessages, sessionId),
        sessionArtifacts: withoutEntry(current.sessionArtifacts, sessionId),
        sessionArtifactCalls: withoutEntry(current.sessionArtifactCalls, sessionId),
        sessionLiveStream: withoutEntry(current.sessionLiveStream, sessionId),
        sessionLiveStreamInterrupted: withoutEntry(current.sessionLiveStreamInterrupted, sessionId),
        liveStreamGeneration: withoutEntry(current.liveStreamGeneration, sessionId),
      };
      // Writes only if at least one of the maps was replaced.
      if (!shallow({ ...current, ...rest }, current)) set(rest);
    },

    getActiveSessions: () => [...get().sessions.values()].filter(isSessionActive),

    // An undefined turn id is left out of the change, because spreading it would erase the stored
    // one.
    applySessionUnread: (sessionId, unread, lastReplyTurnId) =>
      changeSession(sessionId, lastReplyTurnId === undefined ? { unread } : { unread, lastReplyTurnId }),

    applySessionActivity: (sessionId, delta) => get().applySessionActivities(sessionId, [delta]),
    // The whole batch is reduced before the single write, so intermediate states are never shown.
    applySessionActivities: (sessionId, deltas) => {
      const session = get().sessions.get(sessionId);
      if (!session) return;
      const { state, sawActiveTransition } = reduceSessionActivitySequence(session, deltas);
      const { thinking, thinkingAt, thinkingStatus } = state;
      // An error is never set here. It stays as it was, or is cleared if sawActiveTransition is
      // true for the batch.
      const lastTurnError = session.lastTurnError && !sawActiveTransition;
      changeSession(sessionId, { thinking, thinkingAt, thinkingStatus, lastTurnError });
    },

    // A draft of nothing but white space becomes null, while other text keeps its outer spaces: '
    // hi ' is stored unchanged.
    updateSessionDraft: (sessionId, draft) => choose(sessionId, 'draft', draft?.trim() ? draft : null),
    updateSessionPermissionMode: (sessionId, mode) => chooseRuntime(sessionId, 'permissionMode', mode),
    updateSessionRuntimeEffort: (sessionId, effort) => chooseRuntime(sessionId, 'runtimeEffort', effort),
    updateSessionFastMode: (sessionId, fastMode) => chooseRuntime(sessionId, 'fastMode', fastMode),
    updateSessionSandboxPolicy: (sessionId, policy) => chooseRuntime(sessionId, 'sandboxPolicy', policy),

    // Removing the goal also resets its status and the error flag; setting one leaves both alone.
    updateSessionGoal: (sessionId, goal) =>
      changeSession(sessionId, goal ? { goal } : { goal: null, goalStatus: null, lastTurnError: false }),
    // Merges only the top level of the metadata. A session without metadata is skipped, since a
    // partial change can't stand for a full record.
    updateSessionMetadata: (sessionId, change) => {
      const metadata = get().sessions.get(sessionId)?.metadata;
      if (!metadata) return;
      changeSession(sessionId, { metadata: { ...metadata, ...change } });
      cacheChanged(sessionId);
    },
  };
}

/**
 * Conversations don't move between machines. One that lists another's conversation as its own would get what the user writes
 * there.
 */
function isClaimedByOther(
  machines: StorageState['machines'],
  current: Session | undefined,
  { metadata }: IncomingSession,
): boolean {
  const machineId = current?.metadata?.machineId;
  // Refuses only when both machine ids are known, they differ, and the first machine is still
  // listed. A session of 'm1' that 'm2' reports is refused while 'm1' is among the machines, and
  // accepted once it isn't.
  return !!machineId && !!metadata?.machineId && metadata.machineId !== machineId && machines.has(machineId);
}

function withEntries<K, V>(map: ReadonlyMap<K, V>, changed: ReadonlyMap<K, V>): ReadonlyMap<K, V> {
  // Changed entries win and existing keys keep their place. Callers rely on getting the same map
  // back when nothing changed.
  return changed.size > 0 ? new Map([...map, ...changed]) : map;
}

/** The tools for which the agent has newly requested permission. */
function newlyRequestedTools(current: Session | undefined, session: Session): string[] {
  // Requests are compared by id, not by tool, so a second request for the same tool is announced
  // again.
  const known = current?.agentState?.requests ?? {};
  return Object.entries(session.agentState?.requests ?? {})
    .filter(([id]) => !Object.hasOwn(known, id))
    .map(([, { tool }]) => tool);
}
