/**
 * Hands a message to the agent of a session at once, whether it is idle or in the middle of a turn: by the daemon beside
 * the app, else by the session's own operation. Pages in the browser pane leave it to the main window.
 */
import { hasEmbeddedAndroidDaemon } from '@/platform/androidHost';
import { isCefPaneRoute, postPaneBridgeMessage } from '@/platform/paneBridge';
import { type Clock, systemClock } from '@/utils/clock';
import { errorText } from '@/utils/errorText';
import { randomUUID } from '@/utils/randomUUID';
import { isTransientSocketFailure } from '@/utils/rpcError';
import { frontendLog, isTauri } from '@/utils/tauri';
import { apiSocket } from '../apiSocket';
import { resolveMachineTransport } from '../daemonTransport';
import type { SyncMembers } from '../engine/syncMembers';
import { publishAppEvent } from '../machines/appEvents';
import { storage } from '../store/storage';
import { sendOverLocalChannel } from './localChannelSend';
import type { OptimisticDelivery } from './optimisticDelivery';
import type { OutboxOperations } from './outboxOperations';
import type { SendingOrder } from './sendingOrder';
import { type DirectMessage, submitSendMessageLocal } from './sendMessageLocal';
import { systemPrompt } from './systemPrompt';
import { type SentImage, type SentMessage, userRecord } from './userRecord';

/**
 * The transcript is loaded again after these times, so that it shows the message and the beginning of the reply even
 * when the events about them are lost.
 */
const RELOADS_AFTER_MS: readonly number[] = [0, 5_000];
/** A phone's own daemon works while the app sleeps. */
const RELOADS_ON_PHONE_HOST_AFTER_MS: readonly number[] = [0, 1_500, 3_500, 6_500, 10_000, 16_000, 24_000];

const RECOVERY_WAIT_MS = 15_000;

export type SendMessageOptions = Pick<SentMessage, 'replyTo' | 'attachments'> &
  Pick<DirectMessage, 'initialGoal'> & {
    /** The message's id; without one it gets a new one. */
    localId?: string;
    /** The outbox shows the message already, and it is the message's turn. */
    skipOptimistic?: boolean;
    /** Called when the agent has the message, which may be long before the promise resolves. */
    onDelivered?: () => void;
    /** Throws once the caller has no right to send any more. */
    assertAuthority?: () => void;
  };

/** "unsent": no machine is known to have the message. */
type SendOutcome = 'accepted' | 'handed-over' | 'unsent';

type Members = Pick<SyncMembers, 'getCredentials' | 'reloadSessionMessages' | 'transcriptScopes'>;

export class MessageSender {
  constructor(
    private readonly sync: Members,
    private readonly order: Pick<SendingOrder, 'send'>,
    private readonly delivery: Pick<OptimisticDelivery, 'noteAccepted' | 'showDirectMessage'>,
    private readonly markFailed: OutboxOperations['markOptimisticUserMessageFailed'],
    private readonly clock: Clock = systemClock,
  ) {}

  /** `accepted`: a machine has the message. Rejects with the error of the last way that was tried. */
  readonly sendMessage = async (
    sessionId: string,
    text: string,
    displayText?: string,
    images?: readonly SentImage[],
    options: SendMessageOptions = {},
  ): Promise<{ accepted: boolean }> => {
    const { localId = randomUUID(), skipOptimistic, assertAuthority, onDelivered, ...details } = options;
    const assertIdentity = apiSocket.captureIdentityGuard();
    const guard = () => {
      assertIdentity();
      assertAuthority?.();
    };
    guard();
    const session = storage.getState().sessions.get(sessionId);
    if (!session) return { accepted: false };

    const { permissionMode = 'default' } = session;
    const message: DirectMessage = {
      sessionId,
      localId,
      text,
      displayText,
      images,
      permissionMode,
      ...details,
    };
    const meta = { model: null, fallbackModel: null, appendSystemPrompt: systemPrompt };
    const show = () =>
      this.delivery.showDirectMessage(sessionId, userRecord(localId, message, session, meta));
    if (!skipOptimistic) show();
    if (this.submitMessageViaCefPaneBridge(message)) return { accepted: false };
    const machineId = session.metadata?.machineId;
    if (skipOptimistic) {
      return this.settle(message, await this.sendByAnyRoad(message, machineId, guard, onDelivered));
    }
    try {
      const outcome = await this.order.send(sessionId, localId, async (turn) => {
        if (turn.hasWaited()) show();
        turn.begin();
        return this.sendByAnyRoad(message, machineId, guard, turn.release);
      });
      // The user has taken it back, or it had arrived before.
      if (outcome === null) return { accepted: true };
      if (outcome === 'unsent') this.markFailed(sessionId, localId);
      return this.settle(message, outcome);
    } catch (error) {
      this.markFailed(sessionId, localId);
      throw error;
    }
  };

  private settle({ sessionId, localId }: DirectMessage, outcome: SendOutcome): { accepted: boolean } {
    if (outcome === 'accepted') this.delivery.noteAccepted(sessionId, localId);
    return { accepted: outcome === 'accepted' };
  }

  /** Resolves when the agent has the message. The label names the way in the log. */
  private async submitMessageViaSessionRpc(
    message: DirectMessage,
    label: string,
    guard?: () => void,
  ): Promise<void> {
    const { sessionId } = message;
    await submitSendMessageLocal(
      (method, params) => apiSocket.sessionRPC(sessionId, method, params, guard),
      () => apiSocket.waitUntilConnected(RECOVERY_WAIT_MS),
      message,
      guard,
    );
    frontendLog(`[${label}] send-message-local accepted for session ${sessionId}`, 'debug');
    this.schedulePostSubmitMessageReloads(sessionId);
  }

  /** False when this is no page of the browser pane, or the main window can't be reached. */
  private submitMessageViaCefPaneBridge(message: DirectMessage): boolean {
    if (!isCefPaneRoute()) return false;
    const { sessionId, text, images = [], localId, initialGoal } = message;
    const payload = { requestId: randomUUID(), sessionId, text, images, localId, initialGoal, t: Date.now() };
    if (!postPaneBridgeMessage('send-message', payload)) return false;
    frontendLog(`[PaneBridge] message for session ${sessionId} handed to the main window`, 'debug');
    this.schedulePostSubmitMessageReloads(sessionId);
    return true;
  }

  private schedulePostSubmitMessageReloads(sessionId: string): void {
    const epoch = this.sync.transcriptScopes.captureEpoch();
    const isPhoneHost = hasEmbeddedAndroidDaemon();
    const reload = () => {
      if (!this.sync.transcriptScopes.ownsEpoch(epoch)) return;
      this.sync.reloadSessionMessages(sessionId);
      if (isPhoneHost) publishAppEvent('norvo:secret-prompt-updated', { action: 'refetch' });
    };
    for (const delayMs of isPhoneHost ? RELOADS_ON_PHONE_HOST_AFTER_MS : RELOADS_AFTER_MS) {
      if (delayMs === 0) reload();
      else this.clock.after(delayMs, reload);
    }
  }

  /** The guard runs after every wait: a message must not go out for another account than it was written in. */
  private async sendByAnyRoad(
    message: DirectMessage,
    machineId: string | undefined,
    guard: () => void,
    onDelivered?: () => void,
  ): Promise<SendOutcome> {
    const { selectedMachineIdFilter } = storage.getState().localSettings;
    const route = await resolveMachineTransport(machineId || selectedMachineIdFilter);
    guard();
    if (isTauri() && route.kind === 'local-ipc') {
      const outcome = await this.sendBesideApp(message, guard, onDelivered);
      if (outcome) return outcome;
      guard();
    }

    try {
      await this.submitMessageViaSessionRpc(message, 'RemoteRPC', guard);
      return 'accepted';
    } catch (error) {
      guard();
      if (this.submitMessageViaCefPaneBridge(message)) return 'handed-over';
      frontendLog(
        `[RemoteRPC] send-message-local failed for ${message.sessionId}: ${errorText(error)}`,
        'warn',
      );
      throw error;
    }
  }

  /** Null when the message is to go by the server's relay. */
  private async sendBesideApp(
    message: DirectMessage,
    guard: () => void,
    onDelivered?: () => void,
  ): Promise<SendOutcome | null> {
    const { sessionId, localId } = message;
    const outcome = await sendOverLocalChannel(message, () => {
      this.delivery.noteAccepted(sessionId, localId);
      onDelivered?.();
    });
    switch (outcome) {
      case 'accepted':
        this.sync.reloadSessionMessages(sessionId);
        return 'accepted';
      case 'timed-out':
        return 'unsent';
      case 'fallback':
        try {
          await this.submitMessageViaSessionRpc(message, 'LocalRPC fallback', guard);
          return 'accepted';
        } catch (error) {
          guard();
          if (this.submitMessageViaCefPaneBridge(message)) return 'handed-over';
          if (this.sync.getCredentials()) return null;
          // The daemon is restarting, and nobody else can take the message.
          if (isTransientSocketFailure(error)) throw error;
          return 'unsent';
        }
    }
  }
}
