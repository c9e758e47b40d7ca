/** The session rows: what machines tell of them, and what the user chooses for them. */

import { shallow } from 'zustand/shallow';
import { withEntry, withoutEntry } from '@/utils/mapEntries';
import { saveChangedSession } from '../cache/sessionListCache';
import { projectManager } from '../projects/projectManager';
import type { MachineMetadata } from '../session/machineMetadata';
import { sessionRowChanged } from '../session/rowEquality';
import { reduceSessionActivitySequence } from '../session/sessionActivity';
import { isSessionActive } from '../session/sessionPresentation';
import { sessionVisibilityGuard } from '../session/visibilityGuard';
import { watchSessionDrafts } from '../settings/persistence';
import { dropUnsentTexts } from '../submissions/unsentTexts';
import type { SessionActions, StorageGet, StorageSet } from './actionTypes';
import { enginePort } from './enginePort';
import { mergeSessionRow } from './mergeSessionRow';
import { forgetChoices, loadSeeds, rememberChoice, type SessionSeed } from './preferenceSeeds';
import { reduceAgentStateIntoTranscript, withTranscriptUsage } from './transcriptWrite';
import type { IncomingSession, Machine, RuntimeChoices, Session, SessionMessages } from './types';

type SessionRows = ReadonlyMap<string, Session>;

export function createSessionActions(set: StorageSet, get: StorageGet): SessionActions {
  function changeSession(sessionId: string, change: Partial<Session>): void {
    const held = get().sessions.get(sessionId);
    if (!held) return;
    const session = { ...held, ...change };
    if (!sessionRowChanged(held, session)) return;
    set(({ sessions }) => ({ sessions: withEntry(sessions, sessionId, session) }));
  }

  function choose<Choice extends keyof SessionSeed>(
    sessionId: string,
    choice: Choice,
    value: Session[Choice],
  ): void {
    changeSession(sessionId, { [choice]: value });
    const session = get().sessions.get(sessionId);
    if (session) rememberChoice(choice, session);
  }

  function chooseRuntime<Choice extends keyof RuntimeChoices>(
    sessionId: string,
    choice: Choice,
    value: Session[Choice],
  ): void {
    const held = get().sessions.get(sessionId);
    if (held && held[choice] !== value) {
      const replaced = held.replacedChoices?.[choice] ?? held[choice];
      changeSession(sessionId, { replacedChoices: { ...held.replacedChoices, [choice]: replaced } });
    }
    choose(sessionId, choice, value);
    cacheChanged(sessionId);
  }

  function cacheChanged(sessionId: string): void {
    const session = get().sessions.get(sessionId);
    if (session) saveChangedSession(session);
  }

  // A message that another window sends must not stay in this one's composer.
  watchSessionDrafts((drafts) => {
    const { sessions } = get();
    const changed = [...sessions].flatMap(([id, session]) => {
      const draft = drafts[id] ?? null;
      return draft === (session.draft ?? null) ? [] : [[id, { ...session, draft }] as const];
    });
    if (changed.length > 0) set({ sessions: withEntries(sessions, new Map(changed)) });
  });

  /** Gives the rows that differ from the held ones. */
  function mergeRows(held: SessionRows, incoming: readonly IncomingSession[]): Map<string, Session> {
    const changed = new Map<string, Session>();
    let seedOf: ReturnType<typeof loadSeeds> | undefined;
    for (const row of incoming) {
      if (!sessionVisibilityGuard.accepts(row.id)) continue;
      // A list may name a session twice: the later row wins, and meets what was held before the list came.
      const heldRow = held.get(row.id);
      if (!heldRow) seedOf ??= loadSeeds();
      const merged = mergeSessionRow(heldRow, row, heldRow ? undefined : seedOf?.(row.id));
      if (!heldRow || sessionRowChanged(heldRow, merged)) {
        changed.set(row.id, merged);
      } else {
        changed.delete(row.id);
        heldRow.activeAt = merged.activeAt;
      }
    }
    return changed;
  }

  return {
    applySessions: (incoming) => {
      const held = get();
      const rows = mergeRows(held.sessions, incoming);
      const transcripts = new Map<string, SessionMessages>();
      const requestedTools: string[] = [];
      const voiceSessionId = enginePort.getCurrentRealtimeSessionId();

      for (const id of new Set(incoming.map((row) => row.id))) {
        const heldRow = held.sessions.get(id);
        const session = rows.get(id) ?? heldRow;
        const transcript = held.sessionMessages.get(id);
        if (!session?.agentState || !transcript) continue;
        if (session.agentStateVersion <= (transcript.lastReducerAgentStateVersion ?? 0)) continue;

        if (id === voiceSessionId) requestedTools.push(...newlyRequestedTools(heldRow, session));
        const written = reduceAgentStateIntoTranscript(transcript, session);
        transcripts.set(id, written);
        const withUsage = withTranscriptUsage(session, written.reducerState);
        if (withUsage !== session) rows.set(id, withUsage);
      }

      const sessions = withEntries(held.sessions, rows);
      const sessionMessages = withEntries(held.sessionMessages, transcripts);
      projectManager.updateSessions([...sessions.values()], metadataByMachine(held.machines));
      if (sessions !== held.sessions || sessionMessages !== held.sessionMessages) {
        set({ sessions, sessionMessages });
      }
      for (const tool of requestedTools) {
        enginePort.sendVoiceText(`The agent is requesting permission to use the ${tool} tool`);
      }
    },

    deleteSession: (sessionId) => {
      enginePort.clearToolGroupDetailsForSession(sessionId);
      forgetChoices(sessionId);
      dropUnsentTexts(sessionId);
      const held = get();
      const rest = {
        sessions: withoutEntry(held.sessions, sessionId),
        sessionMessages: withoutEntry(held.sessionMessages, sessionId),
        sessionArtifacts: withoutEntry(held.sessionArtifacts, sessionId),
        sessionArtifactCalls: withoutEntry(held.sessionArtifactCalls, sessionId),
        sessionLiveStream: withoutEntry(held.sessionLiveStream, sessionId),
        sessionLiveStreamInterrupted: withoutEntry(held.sessionLiveStreamInterrupted, sessionId),
        liveStreamGeneration: withoutEntry(held.liveStreamGeneration, sessionId),
        sessionGitStatus: withoutEntry(held.sessionGitStatus, sessionId),
      };
      if (!shallow({ ...held, ...rest }, held)) set(rest);
    },

    getActiveSessions: () => [...get().sessions.values()].filter(isSessionActive),

    applySessionUnread: (sessionId, unread, lastReplyTurnId) =>
      changeSession(sessionId, lastReplyTurnId === undefined ? { unread } : { unread, lastReplyTurnId }),

    applySessionActivity: (sessionId, delta) => get().applySessionActivities(sessionId, [delta]),
    applySessionActivities: (sessionId, deltas) => {
      const session = get().sessions.get(sessionId);
      if (!session) return;
      const { state, sawActiveTransition } = reduceSessionActivitySequence(session, deltas);
      const { thinking, thinkingAt, thinkingStatus } = state;
      const lastTurnError = session.lastTurnError && !sawActiveTransition;
      changeSession(sessionId, { thinking, thinkingAt, thinkingStatus, lastTurnError });
    },

    updateSessionDraft: (sessionId, draft) => choose(sessionId, 'draft', draft?.trim() ? draft : null),
    updateSessionPermissionMode: (sessionId, mode) => chooseRuntime(sessionId, 'permissionMode', mode),
    updateSessionRuntimeEffort: (sessionId, effort) => chooseRuntime(sessionId, 'runtimeEffort', effort),
    updateSessionFastMode: (sessionId, fastMode) => chooseRuntime(sessionId, 'fastMode', fastMode),
    updateSessionSandboxPolicy: (sessionId, policy) => chooseRuntime(sessionId, 'sandboxPolicy', policy),

    updateSessionGoal: (sessionId, goal) =>
      changeSession(sessionId, goal ? { goal } : { goal: null, goalStatus: null, lastTurnError: false }),
    updateSessionMetadata: (sessionId, change) => {
      const metadata = get().sessions.get(sessionId)?.metadata;
      if (!metadata) return;
      changeSession(sessionId, { metadata: { ...metadata, ...change } });
      cacheChanged(sessionId);
    },
  };
}

function withEntries<K, V>(map: ReadonlyMap<K, V>, changed: ReadonlyMap<K, V>): ReadonlyMap<K, V> {
  return changed.size > 0 ? new Map([...map, ...changed]) : map;
}

function metadataByMachine(machines: ReadonlyMap<string, Machine>): Map<string, MachineMetadata> {
  return new Map([...machines].flatMap(([id, { metadata }]) => (metadata ? [[id, metadata] as const] : [])));
}

/** The tools for which an agent asks leave now and did not before. */
function newlyRequestedTools(held: Session | undefined, session: Session): string[] {
  const known = held?.agentState?.requests ?? {};
  return Object.entries(session.agentState?.requests ?? {})
    .filter(([id]) => !Object.hasOwn(known, id))
    .map(([, { tool }]) => tool);
}
