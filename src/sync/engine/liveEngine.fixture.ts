/** Live updates on the real store, with a record of their calls to the rest of the engine. */
import { noteAccountChange } from '@/sync/server/captureAccount';
import type { PushSource } from '../socket/socketEvents';
import { installEnginePort } from '../store/enginePort';
import { storage } from '../store/storage';
import { TranscriptRequestScopes } from '../transcript/loadRules/requestScopes';
import { settled } from '../transcript/windowSync/requestsByHand.fixture';
import { TranscriptCursorRuntime } from '../transcript/windowSync/transcriptCursorRuntime';
import { TranscriptEffectRunner } from '../transcript/windowSync/transcriptEffectRunner';
import { answer } from '../transcript/windowSync/windowRows.fixture';
import { Encryption } from './codec';
import { InvalidateSync } from './invalidateSync';
import { createLiveUpdates } from './liveUpdates';
import type { LocalEventHost } from './localEventBridge';
import { createPushedSessionCheck } from './pushedSessionCheck';

export function liveEngine() {
  storage.setState(storage.getInitialState(), true);
  let calls: string[] = [];
  const note = (operation: string, detail?: unknown) => {
    calls.push(detail === undefined ? operation : `${operation} ${detail}`);
  };
  const loop = (name: string) => new InvalidateSync(async () => note(name));
  const refused = () => Promise.reject(new Error('no part of these tests'));
  const { applySessions } = storage.getState();
  storage.setState({
    applySessions: (rows, rowsAtRequestStart) => {
      note(
        'applySessions',
        rows.map(({ id }) => id),
      );
      applySessions(rows, rowsAtRequestStart);
    },
  });

  const sync: Parameters<typeof createLiveUpdates>[0] & LocalEventHost = {
    encryption: new Encryption(),
    transcriptScopes: new TranscriptRequestScopes(),
    transcriptCursor: new TranscriptCursorRuntime({
      pullDelta: refused,
      pullPage: refused,
      isOpen: () => false,
      supported: () => true,
    }),
    transcriptSyncRunner: new TranscriptEffectRunner({
      fetchWindow: async () => answer([1, 2]),
      fetchCatchUp: refused,
      hydrateEntries: refused,
      publishWindow: (_id, { mode, entries }) =>
        note(
          `publish ${mode}`,
          entries.map(({ seq }) => seq),
        ),
    }),
    sessionsSync: loop('sessionsSync'),
    refreshSessionsOfReturned: () => sync.sessionsSync.invalidate(),
    machinesSync: loop('machinesSync'),
    profileSync: loop('profileSync'),
    friendsSync: loop('friendsSync'),
    friendRequestsSync: loop('friendRequestsSync'),
    feedSync: loop('feedSync'),
    todosSync: loop('todosSync'),
    upsertSessionMessages: (_id, records) =>
      note(
        'upsertSessionMessages',
        records.map(({ id }) => id),
      ),
    applyPushedSettings: (_record, version) => note('applyPushedSettings', version),
    applyTodoSocketUpdates: async (changes) =>
      note(
        'applyTodoSocketUpdates',
        changes.map(({ key }) => key),
      ),
    assumeUsers: async () => {},
    refreshMachines: async () => note('refreshMachines'),
    refreshOpenSessionMessages: (reason) => note('refreshOpenSessionMessages', reason),
    onAppBecameActive: () => note('onAppBecameActive'),
    onSessionDirtyHint: (id) => note('onSessionDirtyHint', id),
    invalidatePendingQueue: (id) => note('invalidatePendingQueue', id),
    reloadSessionMessages: (id) => note('reloadSessionMessages', id),
    addActivityUpdate: (update) => live.addActivityUpdate(update),
  };
  const live = createLiveUpdates(sync);
  installEnginePort(createPushedSessionCheck(sync));

  return {
    sync,
    /** Adds sessions to the store without recording the call. */
    addSessions: applySessions,
    signInAsAnother(): void {
      noteAccountChange();
      sync.transcriptScopes.invalidate();
    },
    /** Returns the calls since it was last used. */
    takeCalls(): string[] {
      const taken = calls;
      calls = [];
      return taken;
    },
    async push(event: string, payload: unknown, source?: PushSource): Promise<void> {
      live.pushHandlers[event]?.(payload, source);
      await settled();
    },
  };
}
