/**
 * Reports which sessions are on screen, so that their updates are sent here: all of them to the server, and to each
 * machine its own.
 */
import { type Clock, systemClock } from '@/utils/clock';
import { type ApiSocket, apiSocket } from '../apiSocket';
import { onAnyMachineReturn } from '../machines/machineReturns';
import { storage } from '../store/storage';
import type { StorageState } from '../store/types';
import {
  currentLiveSubscriberSessionIds,
  onLiveSubscriptionChange,
  reportOpenedAgain,
} from '../transcript/loadRules/liveSubscription';
import { InterestReport, type SessionInterestStatus } from './interestReport';
import { MachineSubscriptions } from './machineSubscriptions';

/** Screens that come and go together change the interest once. */
const FLUSH_DELAY_MS = 50;
const RELAY_MACHINES_MAX = 200;

type InterestSocket = Pick<
  ApiSocket,
  | 'emitWithOptionalAck'
  | 'hasServerCapability'
  | 'machineRPC'
  | 'onReconnected'
  | 'onServerCapabilities'
  | 'onStatusChange'
>;

export class SessionInterest {
  readonly report: InterestReport;
  private readonly machines: MachineSubscriptions;
  /** The watched sessions, each with the machine that was known for it last. */
  private readonly machineBySession = new Map<string, string | undefined>();
  private isWired = false;
  private isFlushScheduled = false;

  constructor(
    private readonly socket: InterestSocket,
    private readonly clock: Clock = systemClock,
  ) {
    this.report = new InterestReport(socket, clock);
    this.machines = new MachineSubscriptions((machineId, sessionIds) =>
      socket.machineRPC(machineId, 'set-session-live-subscriptions', { sessionIds }),
    );
  }

  wire(): void {
    if (this.isWired) return;
    this.isWired = true;
    for (const sessionId of currentLiveSubscriberSessionIds()) this.noteMachine(sessionId);
    onLiveSubscriptionChange((sessionId, live) => {
      if (live) this.noteMachine(sessionId);
      else this.machineBySession.delete(sessionId);
      this.scheduleFlush();
    });
    this.socket.onServerCapabilities(() => {
      this.report.clear();
      this.publish();
    });
    this.socket.onStatusChange((status) => {
      if (status === 'connected') return;
      this.report.clear();
      this.machines.forget();
    });
    this.socket.onReconnected(() => this.flush());
    // A machine that was away has missed its list, or lost it in a restart.
    onAnyMachineReturn((machineIds, { isInitial }) => {
      if (!isInitial) this.machines.forget(machineIds);
      this.flush();
    });
    storage.subscribe((state, previous) => {
      if (state.daemonInfoByMachine !== previous.daemonInfoByMachine) this.publish();
      if (state.sessions !== previous.sessions) this.followMovedSessions();
    });
    this.scheduleFlush();
  }

  /** Sends everything again, to a server and machines that may have lost it. */
  resync(): void {
    this.report.forget();
    this.machines.forget();
    this.flush();
  }

  private scheduleFlush(): void {
    if (this.isFlushScheduled) return;
    this.isFlushScheduled = true;
    this.clock.after(FLUSH_DELAY_MS, () => {
      this.isFlushScheduled = false;
      this.flush();
    });
  }

  private flush(): void {
    this.publish();
    const watched = new Map<string, string[]>();
    for (const sessionId of currentLiveSubscriberSessionIds()) {
      const machineId = machineOf(sessionId);
      if (machineId) watched.set(machineId, [...(watched.get(machineId) ?? []), sessionId]);
    }
    this.machines.update(watched);
  }

  private publish(): void {
    this.report.publish({
      sessionIds: currentLiveSubscriberSessionIds().sort(),
      relayCopyMachineIds: relayCopyMachineIds(storage.getState().daemonInfoByMachine),
    });
  }

  /** True when it changed to a machine that is known. */
  private noteMachine(sessionId: string): boolean {
    const machineId = machineOf(sessionId);
    const hasMoved = machineId !== undefined && machineId !== this.machineBySession.get(sessionId);
    this.machineBySession.set(sessionId, machineId);
    return hasMoved;
  }

  private followMovedSessions(): void {
    const known = new Map(this.machineBySession);
    const moved = [...known.keys()].filter((sessionId) => this.noteMachine(sessionId));
    if (moved.length === 0) return;
    this.flush();
    // Until now, their transcripts could not be loaded.
    for (const sessionId of moved) if (!known.get(sessionId)) reportOpenedAgain(sessionId);
  }
}

const sessionInterest = new SessionInterest(apiSocket);

/** Called when the engine starts. Further calls do nothing. */
export function wireSessionInterest(): void {
  sessionInterest.wire();
}

export function resyncLiveSubscriptions(): void {
  sessionInterest.resync();
}

export function getSessionInterestStatus(): SessionInterestStatus {
  return sessionInterest.report.status;
}

export function onSessionInterestStatusChange(listener: (status: SessionInterestStatus) => void): () => void {
  return sessionInterest.report.onStatusChange(listener);
}

/** The machines that can continue a transcript from a position. */
export function relayCopyMachineIds(daemonInfoByMachine: StorageState['daemonInfoByMachine']): string[] {
  return [...daemonInfoByMachine]
    .filter(([, { capabilities }]) => capabilities.includes('transcript-cursor.v1'))
    .map(([machineId]) => machineId)
    .sort()
    .slice(0, RELAY_MACHINES_MAX);
}

function machineOf(sessionId: string): string | undefined {
  return storage.getState().sessions.get(sessionId)?.metadata?.machineId || undefined;
}
