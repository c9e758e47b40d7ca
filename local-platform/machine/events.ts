/*
 * Turns each change on the machine into messages on the given push object. Its update, session and
 * ephemeral calls go towards the server, and its local calls to the desktop host. The two copies
 * often differ in name, shape or fields, so a change to one has to be weighed against the other.
 * Some events take just one way: a placed call goes only through the server, while cut prompts,
 * destroyed panes and pending pairings stay local. The only state is a count of streamed pieces
 * for each session, which streamed raises and sessionDeleted drops.
 */
import type { ClientPush, PaneSnapshot } from '../contract';
import type { AgentState, SessionMetadata, SessionView } from './sessionRecord';
import { agentRecord, type StreamItem, type TranscriptRow } from './transcript/rows';

export type AppendedRow = TranscriptRow & { ledgerEpoch: number; prevSeq: number };

/**
 * Derived from the returned object, so a function added there joins the type without a second
 * declaration.
 */
export type MachineEvents = ReturnType<typeof createMachineEvents>;

/**
 * Sends each event in two ways: through the server to clients elsewhere, and over a local channel to the desktop host
 * on this machine. Each function here does both, so that they never differ.
 */
export function createMachineEvents(push: ClientPush, machineId: string, startedAt: number) {
  // The last frame number used for each session. The map starts empty with each call of
  // createMachineEvents, so numbers begin again at 1. The startedAt value sent with them tells the
  // new series from an earlier one.
  const frames = new Map<string, number>();

  /** A notice that the server passes on under the name of the local channel. */
  const relay = (channel: string, data: unknown) => {
    // Only the server's copy names the machine. Callers whose local listeners need that too put
    // machineId into the data themselves.
    push.ephemeral({ type: 'daemon-notification', sourceMachineId: machineId, channel, data });
    push.local(channel, data);
  };

  // On the server's side these notices share one channel, and the real channel name travels inside
  // the data. For queueChanged('s1') the server gets data { channel:
  // 'local-session:pending-queue', payload: { sessionId: 's1' } }, while the local channel of that
  // name gets just { sessionId: 's1' }.
  const relaySessionNotice = (channel: string, payload: Record<string, unknown>) => {
    push.ephemeral({
      type: 'daemon-notification',
      sourceMachineId: machineId,
      channel: 'local-session-event',
      data: { channel, payload },
    });
    push.local(channel, payload);
  };

  return {
    sessionCreated(session: SessionView) {
      const { id, createdAt, updatedAt } = session;
      // The server gets only the id and the two times, whereas the desktop host gets the whole
      // session.
      push.update({ t: 'new-session', id, createdAt, updatedAt });
      push.local('local-session:session-upsert', { session });
    },

    sessionChanged(session: SessionView) {
      // The local channel is the same as for a new session, so a listener there must accept both
      // an unknown and a known id.
      relaySessionNotice('local-session:session-upsert', { session });
    },

    sessionDeleted(sessionId: string) {
      // Without this, the map would keep an entry for each deleted session that had ever streamed.
      frames.delete(sessionId);
      push.update({ t: 'delete-session', sid: sessionId });
      push.local('local-session:session-removed', { sessionId });
    },

    metadataChanged(sessionId: string, metadata: SessionMetadata, version: number) {
      // Serialised once, so that both sides get identical text. The version is called
      // expectedVersion on the way to the server and version locally.
      const text = JSON.stringify(metadata);
      push.session('update-metadata', { sid: sessionId, metadata: text, expectedVersion: version });
      push.local('local-session:metadata-update', { sessionId, metadata: text, version });
    },

    agentStateChanged(sessionId: string, state: AgentState, version: number) {
      const text = JSON.stringify(state);
      push.session('update-state', { sid: sessionId, agentState: text, expectedVersion: version });
      push.local('local-session:state-update', { sessionId, agentState: text, version });
    },

    // The two copies carry different fields: contextTokens goes only to the server and active only
    // to the desktop host. The server gets activeAt under the name time.
    alive({ id, thinking, active, activeAt, contextTokens }: SessionView) {
      push.session('session-alive', { sid: id, time: activeAt, thinking, contextTokens });
      push.local('local-session:alive', { sessionId: id, active, activeAt, thinking });
    },

    rowAppended(sessionId: string, message: AppendedRow) {
      push.session('message-appended', { sid: sessionId, message });
      push.local('local-session:message-appended', { sessionId, message });
    },

    /** Sends a piece of the stream that is never stored. Its frame number shows clients repeated and missing pieces. */
    streamed(sessionId: string, item: StreamItem) {
      // A session without an entry counts as 0, so its first piece is frame 1. A client that has
      // seen frame 3 and then gets 5 knows that 4 is missing, and a second 3 is a repeat.
      const frame = (frames.get(sessionId) ?? 0) + 1;
      frames.set(sessionId, frame);
      // The two marks come after the spread, so they win over fields of the same name in the item.
      const text = agentRecord({ ...item, _epoch: startedAt, _seq: frame });
      // Stored rows use this event name too. The transient flag tells the two apart, and the
      // message here is the result of agentRecord instead of a row.
      push.session('message-appended', { sid: sessionId, message: text, transient: true });
      push.local('local-session:transient', { sessionId, payload: text });
    },

    /** Only the desktop host on this computer receives this. */
    projectPromptCut(
      sessionId: string,
      workdir: string,
      files: { name: string; actualBytes: number; limitBytes: number }[],
    ) {
      push.local('project-prompt-truncated', { sessionId, workdir, files });
    },

    /** The desktop host recognises the events of its own machine by the source. */
    paneChanged(pane: PaneSnapshot, paneSource: string) {
      // Here the pane's fields lie beside the command. The local copy keeps them together under
      // payload and adds paneSource, which the server's copy does not get as a field of its own.
      push.ephemeral({
        type: 'daemon-notification',
        sourceMachineId: machineId,
        channel: 'browser-pane-command',
        data: { command: 'tabs-sync', ...pane },
      });
      push.local('norvo-browser-pane:tabs-sync', { paneSource, payload: pane });
    },

    paneDestroyed(sessionId: string) {
      push.local('norvo-browser-pane:tab-event', { kind: 'session-destroyed', sessionId });
    },

    unreadChanged(sessionId: string, unread: boolean, lastReplyTurnId: string | null) {
      relaySessionNotice('local-session:unread-changed', { sessionId, unread, lastReplyTurnId });
    },

    // Carries no queue contents, only the id of the session whose queue changed.
    queueChanged(sessionId: string) {
      relaySessionNotice('local-session:pending-queue', { sessionId });
    },

    // An ordinary change sends just the id, with no deleted field at all. Only a removal adds
    // deleted: true.
    personaChanged(wobbaId: string, change: { deleted?: true } = {}) {
      relaySessionNotice('wobba-updated', { wobbaId, ...change });
    },

    /** Makes clients request the machine's capabilities again. */
    featuresChanged() {
      relaySessionNotice('feature-flags-changed', { machineId });
    },

    /** Rings on every device on which the account's owner is signed in. */
    callPlaced(call: { callUuid: string; callerName: string; contactId: string; reason: string }) {
      const { callUuid } = call;
      // Read once, so that the record's sentAt and the message's timestamp are equal.
      const sentAt = Date.now();
      const record = { type: 'live-incoming-call', ...call, machineId, sentAt };
      push.ephemeral({ type: 'live-call', action: 'ring', callUuid, call: record, timestamp: sentAt });
    },

    /** Only the desktop host on this computer receives the list of devices that wait for approval. */
    pairingsChanged(pending: { pending: unknown[] }) {
      push.local('device-trust-pending', pending);
    },

    cardChanged(action: string, card: unknown) {
      relay('card-updated', { action, card, machineId });
    },

    workItemsChanged(wobbaId: string, revision: number) {
      relay('work-item-updated', { wobbaId, revision, todoIds: [] });
    },

    scheduledTasksChanged(change: { action: string; taskId: string; sessionId?: string; updatedAt: number }) {
      relaySessionNotice('scheduled-tasks-updated', { ...change, machineId });
    },

    backgroundWorkChanged(sessionId: string, taskId: string, status: string) {
      // Both sides get this same object, but under different channel names and without a wrapper,
      // so neither of the two helpers above fits.
      const data = { type: 'background-task-updated', task: { taskId, sessionId, status } };
      push.ephemeral({
        type: 'daemon-notification',
        sourceMachineId: machineId,
        channel: 'host-event',
        data,
      });
      push.local('local-host-event', data);
    },

    modelsChanged() {
      relay('llm-profiles-updated', { machineId });
    },

    snapshotChanged(snapshot: unknown) {
      relay('machine-snapshot-update', snapshot);
    },

    questionChanged(action: 'created' | 'held' | 'answered' | 'dismissed' | 'expired', question: unknown) {
      relay('user-question-updated', { action, question });
    },

    secretPromptChanged(action: string, prompt: unknown) {
      relay('secret-prompt-updated', { action, prompt });
    },
  };
}
