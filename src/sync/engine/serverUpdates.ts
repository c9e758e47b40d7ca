/** Applies the server's lasting updates: of sessions, machines, the account and its friends. */
import { captureAccount } from '@/sync/server/captureAccount';
import { isJsonObject } from '@/utils/json';
import { frontendLog } from '@/utils/tauri';
import { feedCounter } from '../account/feedItem';
import { storage } from '../store/storage';
import type { Machine } from '../store/types';
import { TODO_KEY_PREFIX } from '../todos/todoRecords';
import { UI_SLOT_KV_PREFIX } from '../uiSlots/slotFormat';
import { applyUiSlotChanges } from '../uiSlots/uiSlotsStore';
import { applyUpdateSession } from './applyUpdateSession';
import { featurePorts } from './featurePorts';
import { forgetDeletedSession } from './forgetSession';
import { applyMachinePresence } from './machinePresenceChange';
import type { KvChange, SyncMembers } from './syncMembers';
import { type ApiUpdateBody, type ApiUpdateContainer, ApiUpdateContainerSchema } from './updateSchemas';

/**
 * Some members, such as transcriptSyncRunner, are not called in this class itself. They are
 * included because this.sync is handed on whole to forgetDeletedSession and applyMachinePresence.
 */
type Sync = Pick<
  SyncMembers,
  | 'applyPushedSettings'
  | 'applyTodoSocketUpdates'
  | 'assumeUsers'
  | 'encryption'
  | 'feedSync'
  | 'friendRequestsSync'
  | 'friendsSync'
  | 'machinesSync'
  | 'refreshSessionsOfReturned'
  | 'sessionsSync'
  | 'todosSync'
  | 'transcriptCursor'
  | 'transcriptSyncRunner'
>;

/**
 * The starting point for a machine that the store doesn't have yet. Version 0 lets the first
 * readable record in, and the machine counts as active unless the update says otherwise.
 */
const UNKNOWN_MACHINE = {
  active: true,
  metadata: null,
  metadataVersion: 0,
  hostState: null,
  hostStateVersion: 0,
};

/**
 * Picks the one member of the union with this t, so that a handler sees the fields of its own
 * kind.
 */
type BodyOf<Kind extends ApiUpdateBody['t']> = Extract<ApiUpdateBody, { t: Kind }>;

export class ServerUpdates {
  constructor(private readonly sync: Sync) {}

  /** Completes when the update has been applied. */
  readonly handleUpdate = async (payload: unknown): Promise<void> => {
    // A payload that doesn't fit the schema yields no data and is dropped here without an error.
    const { data: update } = ApiUpdateContainerSchema.safeParse(payload);
    if (!update) return;
    const { body } = update;
    switch (body.t) {
      case 'new-session':
        frontendLog('🆕 New session update received', 'debug');
        // Nothing is taken from the body: the session comes with the lists that are read again.
        this.sync.sessionsSync.invalidate();
        break;
      case 'delete-session':
        frontendLog('🗑️ Delete session update received', 'debug');
        forgetDeletedSession(this.sync, body.sid);
        frontendLog(`🗑️ Session ${body.sid} deleted from local storage`, 'debug');
        break;
      case 'update-session':
        // The session is passed as a lookup and not as a value, so it can be read from the store
        // at the moment it is needed.
        await applyUpdateSession(body, update, {
          getSession: (id) => storage.getState().sessions.get(id),
          getEncryption: (id) => this.sync.encryption.getSessionEncryption(id),
          invalidateSessions: () => this.sync.sessionsSync.invalidate(),
          onAgentStateChanged: (id) => featurePorts.invalidateGitStatus(id),
        });
        break;
      case 'update-account':
        await this.updateAccount(body, update);
        break;
      case 'update-machine':
        await this.updateMachine(body, update);
        break;
      case 'relationship-updated':
        frontendLog('👥 Received relationship-updated update', 'debug');
        // The store takes the change at once. The three lists are then read again, as the update
        // alone doesn't bring them up to date.
        storage.getState().applyRelationshipUpdate(body);
        this.sync.friendsSync.invalidate();
        this.sync.friendRequestsSync.invalidate();
        this.sync.feedSync.invalidate();
        break;
      case 'new-feed-post':
        frontendLog('📰 Received new-feed-post update', 'debug');
        await this.addFeedItem(body);
        break;
      case 'new-machine':
        frontendLog(`🖥️ Received new-machine update: ${body.machineId}`, 'debug');
        this.sync.machinesSync.invalidate();
        break;
      case 'kv-batch-update':
        frontendLog('📝 Received kv-batch-update', 'debug');
        await this.applyKvChanges(body.changes);
        break;
      case 'new-message':
        // Messages arrive as events of their machines.
        break;
    }
  };

  private async updateAccount(
    body: BodyOf<'update-account'>,
    { createdAt }: ApiUpdateContainer,
  ): Promise<void> {
    const { profile, applyProfile } = storage.getState();
    // Defaults apply to undefined but not to null, so an absent field keeps the stored value and
    // null clears it. With 'Ada Byron' stored, { firstName: null } leaves just 'Byron'.
    const {
      firstName = profile.firstName,
      lastName = profile.lastName,
      avatar = profile.avatar,
      github = profile.github,
      wechat = profile.wechat,
    } = body;
    // Applied before the settings are decrypted, so that settings which can't be read don't hold
    // back the names. There is no await between reading the profile and this write.
    applyProfile({ ...profile, firstName, lastName, avatar, github, wechat, timestamp: createdAt });

    if (!body.settings?.value) return;
    const { value, version } = body.settings;
    const settings = await this.sync.encryption.decryptRaw(value);
    // JSON that parses to something else, such as a list, is ignored like an unreadable text.
    if (!isJsonObject(settings)) return;
    this.sync.applyPushedSettings(settings, version);
    frontendLog(
      `📋 Settings synced from server (schema v${settings.schemaVersion ?? 1}, version ${version})`,
      'debug',
    );
  }

  /** An unreadable or outdated record leaves the current one in place, with its version. */
  private async updateMachine(
    { machineId, metadata, hostState, active, activeAt }: BodyOf<'update-machine'>,
    { seq, createdAt }: ApiUpdateContainer,
  ): Promise<void> {
    const encryption = this.sync.encryption.getMachineEncryption(machineId);
    // Without a record in the update there is nothing to decrypt, and the empty value passes
    // through to the checks below.
    const readMetadata = metadata && (await encryption.decryptMetadata(metadata.version, metadata.value));
    const readHostState =
      hostState && (await encryption.decryptHostState(hostState.version, hostState.value));

    // Read after the decryption, because the store may have changed during those awaits. From here
    // to applyMachines nothing waits, so the merge can't overwrite a newer row.
    const { machines, applyMachines } = storage.getState();
    // This object isn't changed below, so at the end it still tells whether the machine was active
    // before the update.
    const known = machines.get(machineId);
    // The seq and time move on even if both records turn out to be unreadable or outdated. An
    // unknown machine from an update with createdAt 100 gets 100 for createdAt, updatedAt and
    // activeAt.
    const machine: Machine = {
      ...(known ?? { ...UNKNOWN_MACHINE, createdAt, activeAt: createdAt }),
      id: machineId,
      seq,
      updatedAt: createdAt,
    };
    // Other updates, such as a new name, don't include the machine's presence.
    if (active !== undefined) machine.active = active;
    // Compared with undefined, so that a time of 0 would count as given.
    if (activeAt !== undefined) machine.activeAt = activeAt;
    // An equal version is accepted too. With version 3 stored, 4 and 3 are applied and 2 is
    // skipped.
    if (readMetadata && metadata.version >= machine.metadataVersion) {
      machine.metadata = readMetadata;
      machine.metadataVersion = metadata.version;
    }
    // Null is a valid host state that clears the stored one, so an unreadable record is told apart
    // by undefined. The first check is needed because an update with a null hostState makes
    // readHostState null as well.
    if (hostState && readHostState !== undefined && hostState.version >= machine.hostStateVersion) {
      machine.hostState = readHostState;
      machine.hostStateVersion = hostState.version;
    }
    // The store has the new presence before applyMachinePresence runs, which therefore gets the
    // earlier value as an argument.
    applyMachines([machine]);
    // The machine's own notice may follow, and would then find nothing changed.
    if (active !== undefined) applyMachinePresence(this.sync, machineId, active, known?.active);
  }

  /**
   * The kind of the update is taken off, because the rest is spread into the stored feed item.
   */
  private async addFeedItem({ t: _kind, ...post }: BodyOf<'new-feed-post'>): Promise<void> {
    const { body, cursor, id } = post;
    // These two kinds refer to a user, so that profile has to be in the store first. Others go
    // straight to the feed.
    if (body.kind === 'friend_request' || body.kind === 'friend_accepted') {
      // Taken before the wait. If the account changes while the profiles load, the item belongs to
      // the earlier one and is dropped.
      const isCurrent = captureAccount();
      await this.sync.assumeUsers([body.uid]);
      if (!isCurrent()) return;
      // Covers both a user who was never loaded and one stored as null because the server doesn't
      // know them.
      if (!storage.getState().users.get(body.uid)) {
        frontendLog(`📰 Skipping feed item ${id} - user ${body.uid} not found`, 'debug');
        return;
      }
    }
    storage.getState().applyFeedItems([{ ...post, counter: feedCounter(cursor) }]);
  }

  private async applyKvChanges(changes: readonly KvChange[]): Promise<void> {
    // The changes are split by the prefix of their key, and a key with neither prefix is ignored.
    const slotChanges = changes.filter(({ key }) => key.startsWith(UI_SLOT_KV_PREFIX));
    if (slotChanges.length > 0) applyUiSlotChanges(slotChanges);

    const todoChanges = changes.filter(({ key }) => key.startsWith(TODO_KEY_PREFIX));
    if (todoChanges.length === 0) return;
    frontendLog(`📝 Processing ${todoChanges.length} todo KV changes from socket`, 'debug');
    try {
      await this.sync.applyTodoSocketUpdates(todoChanges);
    } catch {
      this.sync.todosSync.invalidate();
    }
  }
}
