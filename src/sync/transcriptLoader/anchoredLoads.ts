/**
 * Loads a session's transcript around one message. While that lasts, and while a jump to the message is pending, loads
 * of the newest page are deferred: they would replace what the user is being taken to.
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
import { PAGE_MAX_ROWS } from './gatherRecords';
import { awaitCapabilityInfo } from './openRoute';
import type { LoadSessionMessages, LoadSessionMessagesOptions } from './pageLoader';
import { residentTranscript } from './pagePlan';
import type { PageRequestOrder } from './pageRequestOrder';

type AnchoredLoadPorts = Pick<SyncMembers, 'transcriptScopes' | 'loadVisibleSessionMessages'> & {
  pageRequests: PageRequestOrder;
  loadSessionMessages: LoadSessionMessages;
};

const PAGE_ROWS = 100;
const HOLD_EXPIRY_MS = MESSAGE_JUMP_HOLD_MS + 50;

export class AnchoredLoads {
  /** Checked before each load of the newest page. Whoever defers one must also call `scheduleAnchorHoldExpiry`. */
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

  /** Resolves to true if a page was published. A machine that doesn't support such loads returns its newest page. */
  loadMessagesAround(sessionId: string, messageId: string): Promise<boolean> {
    const key = JSON.stringify([sessionId, messageId]);
    return this.running.run(key, () => this.loadAround(sessionId, messageId));
  }

  /**
   * Adds the messages that follow the resident window. Resolves to false if there are none, or if the window can't be
   * continued. Never rejects. Does nothing while the user is being taken to another page.
   */
  async loadNewerMessages(
    sessionId: string,
    { beforePublish }: Pick<LoadSessionMessagesOptions, 'beforePublish'> = {},
  ): Promise<boolean> {
    const messageId = residentTranscript(sessionId).newestRowId;
    // The first page may have only rows that make no message here, such as a sub-agent's.
    for (const limit of [PAGE_ROWS, PAGE_MAX_ROWS]) {
      const isBusy = this.anchorJumps.active(sessionId) || this.sync.pageRequests.isLatestInFlight(sessionId);
      if (!messageId || isBusy) return false;
      const page = { limit, joinsWindow: true, beforePublish };
      const isPublished = await this.loadAround(sessionId, messageId, page).catch((error) => {
        frontendLog(`💬 loadNewerMessages failed for ${sessionId}: ${errorText(error)}`, 'warn');
        return false;
      });
      if (!isPublished) return false;
      const { newestRowId, hasNewerMessages } = residentTranscript(sessionId);
      if (newestRowId !== messageId || !hasNewerMessages) return true;
    }
    return false;
  }

  /**
   * Called once the newest page may be loaded again: makes up for its deferred loads, and loads it if the jump failed
   * and left the user without a transcript.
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

  /** Makes sure that a jump that never ends doesn't defer the newest page for ever. */
  scheduleAnchorHoldExpiry(sessionId: string): void {
    if (this.expiryTimers.has(sessionId)) return;
    this.expiryTimers.add(sessionId);
    this.clock.after(HOLD_EXPIRY_MS, () => {
      this.expiryTimers.delete(sessionId);
      if (this.anchorJumps.active(sessionId)) this.scheduleAnchorHoldExpiry(sessionId);
      else this.flushDeferredAfterAnchor(sessionId);
    });
  }

  private async loadAround(
    sessionId: string,
    messageId: string,
    options: LoadSessionMessagesOptions = {},
  ): Promise<boolean> {
    const { pageRequests, transcriptScopes } = this.sync;
    const requestToken = pageRequests.beginLatest(sessionId);
    this.anchorJumps.begin(sessionId);
    const page = { limit: PAGE_ROWS, ...options, resetViewport: false, requestToken };
    try {
      const machineId = storage.getState().sessions.get(sessionId)?.metadata?.machineId;
      const readInfo = () => storage.getState().daemonInfoByMachine.get(machineId ?? '');
      // If the app was started at a message, the machine may not have reported its capabilities yet.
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
        !options.joinsWindow &&
        pageRequests.owns(sessionId, requestToken) &&
        (await this.sync.loadSessionMessages(sessionId, page))
      );
    } finally {
      pageRequests.finishLatest(sessionId, requestToken);
      this.anchorJumps.end(sessionId);
      if (!this.anchorJumps.anchorInFlight(sessionId)) transcriptScopes.releaseAnchor(sessionId);
      this.flushDeferredAfterAnchor(sessionId);
    }
  }
}
