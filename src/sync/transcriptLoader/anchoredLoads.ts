/**
 * Loads a session's transcript around one message. While that lasts, and while a jump to the message is pending, loads
 * of the newest page are deferred: they would take the place of what the user is being led to.
 */
import { type Clock, systemClock } from '@/utils/clock';
import { errorText } from '@/utils/errorText';
import { InflightDedupe } from '@/utils/InflightDedupe';
import { frontendLog } from '@/utils/tauri';
import type { SyncMembers } from '../engine/syncMembers';
import { machineHasCapability } from '../socket/daemonCapabilities';
import { fetchDaemonHello } from '../socket/daemonHello';
import { storage } from '../store/storage';
import { AnchorJumpGuard, deferredReconcileAction } from '../transcript/jumps/anchorJumpGuard';
import {
  attemptAnchoredLoad,
  MESSAGE_JUMP_HOLD_MS,
  messageJumpHoldsTail,
  peekMessageJump,
  releaseMessageJumpHold,
} from '../transcript/jumps/messageJump';
import { awaitCapabilityInfo } from './openRoute';
import type { LoadSessionMessages } from './pageLoader';
import type { PageRequestOrder } from './pageRequestOrder';

type AnchoredLoadPorts = Pick<SyncMembers, 'transcriptScopes' | 'loadVisibleSessionMessages'> & {
  pageRequests: PageRequestOrder;
  loadSessionMessages: LoadSessionMessages;
};

const PAGE_ROWS = 100;
const HOLD_EXPIRY_MS = MESSAGE_JUMP_HOLD_MS + 50;

export class AnchoredLoads {
  /** Loads of the newest page ask here first. Those that are kept away must also call `scheduleAnchorHoldExpiry`. */
  readonly anchorJumps = new AnchorJumpGuard(messageJumpHoldsTail);
  private readonly running = new InflightDedupe<boolean>();
  private readonly expiryTimers = new Set<string>();

  constructor(
    private readonly sync: AnchoredLoadPorts,
    private readonly clock: Clock = systemClock,
  ) {}

  /** Shows the rows around the message that the session's pending jump leads to. */
  async openAtAnchor(sessionId: string, messageId: string): Promise<void> {
    const jump = peekMessageJump(sessionId);
    const isWanted = () => jump?.messageId === messageId && peekMessageJump(sessionId) === jump;
    const load = () => this.loadMessagesAround(sessionId, messageId);
    if ((await attemptAnchoredLoad(load, isWanted, this.clock)) || !isWanted()) return;
    releaseMessageJumpHold(sessionId);
    this.flushDeferredAfterAnchor(sessionId);
  }

  /** True when a page was published. A machine that knows no such loads gives its newest page. */
  loadMessagesAround(sessionId: string, messageId: string): Promise<boolean> {
    const key = JSON.stringify([sessionId, messageId]);
    return this.running.run(key, () => this.loadAround(sessionId, messageId));
  }

  /**
   * Once nothing keeps the newest page away any more: makes up for its loads, and loads it where the way to the message
   * led nowhere and left the user without a transcript.
   */
  flushDeferredAfterAnchor(sessionId: string): void {
    if (this.anchorJumps.active(sessionId) || this.sync.pageRequests.isLatestInFlight(sessionId)) return;
    const deferred = this.anchorJumps.takeDeferred(sessionId);
    const { sessions, sessionMessages } = storage.getState();
    if (!deferred && !sessions.has(sessionId)) return;
    const action = deferredReconcileAction(sessionMessages.get(sessionId), deferred);
    if (action === 'skip') return;
    this.sync
      .loadVisibleSessionMessages(
        sessionId,
        action === 'load'
          ? { force: true, reason: 'anchor-fallback' }
          : { force: true, silent: true, preserveViewport: true, reason: 'anchor-deferred' },
      )
      .catch((error) =>
        frontendLog(
          `💬 deferred page load after anchor failed for ${sessionId}: ${errorText(error)}`,
          'warn',
        ),
      );
  }

  /** A jump that nobody settles must not keep the newest page away for ever. */
  scheduleAnchorHoldExpiry(sessionId: string): void {
    if (this.expiryTimers.has(sessionId)) return;
    this.expiryTimers.add(sessionId);
    this.clock.after(HOLD_EXPIRY_MS, () => {
      this.expiryTimers.delete(sessionId);
      if (this.anchorJumps.active(sessionId)) this.scheduleAnchorHoldExpiry(sessionId);
      else this.flushDeferredAfterAnchor(sessionId);
    });
  }

  private async loadAround(sessionId: string, messageId: string): Promise<boolean> {
    const { pageRequests, transcriptScopes } = this.sync;
    const requestToken = pageRequests.beginLatest(sessionId);
    this.anchorJumps.begin(sessionId);
    const page = { limit: PAGE_ROWS, resetViewport: false, requestToken };
    try {
      const machineId = storage.getState().sessions.get(sessionId)?.metadata?.machineId;
      const readInfo = () => storage.getState().daemonInfoByMachine.get(machineId ?? '');
      // After the app's start at a message, the machine may not have told yet.
      if (machineId && !readInfo()) {
        await awaitCapabilityInfo({ readInfo, hello: () => fetchDaemonHello(machineId) });
      }
      if (machineHasCapability(machineId, 'session-message-anchor.v1')) {
        const anchorProbe = { unsupported: false };
        const isPublished = await this.sync.loadSessionMessages(sessionId, {
          ...page,
          aroundMessageId: messageId,
          anchorProbe,
        });
        if (!anchorProbe.unsupported) return isPublished;
      }
      return (
        pageRequests.owns(sessionId, requestToken) && (await this.sync.loadSessionMessages(sessionId, page))
      );
    } finally {
      pageRequests.finishLatest(sessionId, requestToken);
      this.anchorJumps.end(sessionId);
      if (!this.anchorJumps.anchorInFlight(sessionId)) transcriptScopes.releaseAnchor(sessionId);
      this.flushDeferredAfterAnchor(sessionId);
    }
  }
}
