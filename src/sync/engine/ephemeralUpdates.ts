/** Applies the server's ephemeral updates: who is active, what was used, which calls ring. */
import { type Clock, systemClock } from '@/utils/clock';
import { isJsonObject } from '@/utils/json';
import { noteTime } from '@/utils/otherClocks';
import { isTauri } from '@/utils/tauri';
import { isSessionActive } from '../session/sessionPresentation';
import type { PushSource } from '../socket/socketEvents';
import { storage } from '../store/storage';
import type { Session } from '../store/types';
import { type ActivityUpdate, ActivityUpdateAccumulator } from './activityAccumulator';
import { emitAgentPush } from './agentPush';
import { type DaemonEventMembers, dispatchDaemonNotification } from './daemonEvents';
import { featurePorts } from './featurePorts';
import { shouldApplyRelayedDaemonNotification } from './liveChangeRules';
import { applyMachinePresence, presencePushed } from './machinePresenceChange';
import type { SyncMembers } from './syncMembers';
import { type ApiEphemeralUpdate, ApiEphemeralUpdateSchema } from './updateSchemas';

/**
 * The longest that a heartbeat without news waits before it is written together with the others.
 */
const ACTIVITY_FLUSH_MS = 2000;

type EphemeralUpdateOf<Type extends ApiEphemeralUpdate['type']> = Extract<ApiEphemeralUpdate, { type: Type }>;

export class EphemeralUpdates {
  private readonly activity: ActivityUpdateAccumulator;

  constructor(
    private readonly sync: DaemonEventMembers,
    clock: Pick<Clock, 'after'> = systemClock,
  ) {
    // Field initializers run before the constructor's body, so `flushActivityUpdates` is already
    // set here, and as an arrow function it keeps its `this` when the accumulator calls it.
    this.activity = new ActivityUpdateAccumulator(this.flushActivityUpdates, ACTIVITY_FLUSH_MS, clock);
  }

  readonly addActivityUpdate: SyncMembers['addActivityUpdate'] = (update) => this.activity.addUpdate(update);

  /** The guard is current while the account that received the payload is signed in. */
  readonly handleEphemeralUpdate = (payload: unknown, guard?: PushSource): void => {
    // `safeParse` does not throw. A payload that does not fit the schema leaves `update`
    // undefined, which ends in the `undefined` case below and is ignored.
    const { data: update } = ApiEphemeralUpdateSchema.safeParse(payload);
    switch (update?.type) {
      case 'live-call':
        featurePorts.emitLiveCallFrame(update);
        break;
      case 'activity':
        this.addActivityUpdate(update);
        break;
      case 'machine-activity':
        this.applyMachineActivity(update);
        break;
      case 'usage':
        applyUsage(update);
        break;
      case 'hypothesis-push':
        emitAgentPush(update.agentId, update.event);
        break;
      case 'daemon-notification':
        this.passOn(update, guard);
        break;
      case 'machine-update':
      case undefined:
        break;
    }
  };

  /**
   * Goes through the batch twice. The first pass writes the rows of the sessions, the second hands
   * on what each heartbeat says about thinking. That part is not in the row, so the second pass
   * also covers sessions whose row did not change.
   */
  readonly flushActivityUpdates = (batch: ReadonlyMap<string, ActivityUpdate>): void => {
    const { sessions, applySessionActivity } = storage.getState();
    const changed: Session[] = [];
    for (const [id, { active, activeAt, backgroundRunCount }] of batch) {
      const session = sessions.get(id);
      // A heartbeat may name a session that the store does not have. No row is made up for it.
      if (!session) continue;
      // A heartbeat without a run count says nothing about it, so the known count stays: after a
      // 2, a heartbeat that omits it leaves 2.
      const row = {
        ...session,
        active,
        activeAt,
        backgroundRunCount: backgroundRunCount ?? session.backgroundRunCount,
      };
      // Writing to the existing object keeps its identity and notifies no subscriber. With 500
      // sessions sending a heartbeat each second, new rows would have every subscriber run again
      // for nothing.
      if (showsNothingNew(session, row)) session.activeAt = activeAt;
      else changed.push(row);
    }
    if (changed.length > 0) storage.getState().applySessions(changed);

    for (const [id, { activeAt: at, thinking, thinkingStatus }] of batch) {
      applySessionActivity(id, {
        kind: 'heartbeat',
        at,
        thinking,
        thinkingStatus: thinkingStatus ?? undefined,
      });
    }
  };

  private applyMachineActivity({ id, active, activeAt }: EphemeralUpdateOf<'machine-activity'>): void {
    const { machines, applyMachines } = storage.getState();
    // Read before the new state is applied, because `applyMachinePresence` below needs the earlier
    // `active` to tell a change from a repeated notice. For a machine that is not in the list, it
    // gets undefined.
    const machine = machines.get(id);
    // The notice that a machine has gone carries the time of its last heartbeat.
    if (active) noteTime('server', activeAt);
    presencePushed.note([{ id, active, activeAt }]);
    if (machine) applyMachines([{ ...machine, active, activeAt }]);
    applyMachinePresence(this.sync, id, active, machine?.active);
  }

  private passOn(
    { channel, data, sourceMachineId }: EphemeralUpdateOf<'daemon-notification'>,
    guard?: PushSource,
  ): void {
    // The loopback mark counts only if it is exactly `true` in a payload that is an object; any
    // other value is taken as no mark.
    const isWanted = shouldApplyRelayedDaemonNotification({
      isTauri: isTauri(),
      sourceMachineId,
      localMachineId: storage.getState().localMachineId,
      relayLoopback: isJsonObject(data) && data._relay_loopback === true,
    });
    // The sender's id and the guard travel along, so that handlers further down can check which
    // machine spoke and whether the account is still signed in.
    if (isWanted) dispatchDaemonNotification(this.sync, channel, data, { machineId: sourceMachineId, guard });
  }
}

/** No screen shows the last heartbeat of a live session, so a row that differs in nothing else is updated in place. */
function showsNothingNew(session: Session, row: Session): boolean {
  // A session that is not live never passes this test. Its new time goes through `applySessions`
  // and so reaches the screens.
  return (
    isSessionActive(session) &&
    session.active === row.active &&
    session.backgroundRunCount === row.backgroundRunCount
  );
}

/**
 * The record is identified by `key` and not by the session: a second report under the same key,
 * say with a total of 4 after 3, replaces the first and is not added to it.
 */
function applyUsage({ id, key, timestamp, tokens, cost }: EphemeralUpdateOf<'usage'>): void {
  storage.getState().applyLocalProxyUsage({
    key,
    sessionId: id,
    timestamp,
    totalTokens: tokens.total,
    inputTokens: tokens.input,
    outputTokens: tokens.output,
    cacheCreationTokens: tokens.cache_creation,
    cacheReadTokens: tokens.cache_read,
    totalCostYuan: cost.total,
    inputCostYuan: cost.input,
    outputCostYuan: cost.output,
  });
}
