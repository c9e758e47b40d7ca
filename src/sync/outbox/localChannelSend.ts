/** Sends a message through the desktop host to the daemon beside the app, and shows the reply as it streams back. */
import { z } from 'zod';
import { streamDesktopHost } from '@/platform/desktopHost';
import { errorText } from '@/utils/errorText';
import { optionalText } from '@/utils/lenient';
import { frontendLog } from '@/utils/tauri';
import { CLIENT_CAPABILITIES } from '../ops/messageQueue';
import { localChannelActivityDelta } from '../session/sessionActivity';
import { storage } from '../store/storage';
import { executorNotice, retryNotice } from '../transcript/live/liveNotices';
import type { LiveStreamEvent } from '../transcript/live/liveStream';
import { clearLiveText, LiveTypewriter, registerLiveTypewriter } from '../transcript/live/liveTypewriter';
import type { DirectMessage } from './sendMessageLocal';

const COMMAND = 'send_message_local';

/**
 * The beginning of the host's error for a daemon that didn't answer in time: it may have taken the message all the
 * same.
 */
const TIMEOUT_TEXT = 'RPC request timed out after';

const NO_DATA = { text: '', message: '', recoverable: false };

const ChannelEventSchema = z.object({
  event: z.string(),
  data: z
    .looseObject({
      text: z.string().catch(''),
      messageId: optionalText,
      message: z.string().catch(''),
      recoverable: z.boolean().catch(false),
    })
    .catch(NO_DATA),
});

/** What became of a message; after a "fallback" it must be sent another way. */
export type LocalSendOutcome = 'accepted' | 'timed-out' | 'fallback';

/** The running sends, each with its session. */
const openChannels = new Map<LocalChannel, string>();

/** Whether the session's live text comes from a send that runs here, so that no other source may add to it. */
export function isActiveLocalChannelSession(sessionId: string): boolean {
  return sourceOf(sessionId) !== undefined;
}

/** Messages that are sent during one turn have a channel each, and all of these stream the same reply. */
function sourceOf(sessionId: string): LocalChannel | undefined {
  return [...openChannels]
    .filter(([channel, ownerId]) => ownerId === sessionId && channel.receivesWholeReply)
    .at(-1)?.[0];
}

/** @param onDelivered the agent has the message, long before the reply is complete */
export async function sendOverLocalChannel(
  message: DirectMessage,
  onDelivered: () => void,
  runCommand = streamDesktopHost,
): Promise<LocalSendOutcome> {
  const { sessionId, localId, text, displayText, images, permissionMode, initialGoal, replyTo } = message;
  const channel = new LocalChannel(sessionId, onDelivered);
  openChannels.set(channel, sessionId);
  const args = {
    sessionId,
    text,
    displayText: displayText ?? null,
    attachments: message.attachments?.length ? message.attachments : null,
    images: images ?? null,
    permissionMode,
    model: null,
    localId,
    initialGoal,
    replyTo: replyTo ?? null,
    clientCapabilities: CLIENT_CAPABILITIES,
  };
  try {
    await runCommand(COMMAND, args, (event) => channel.handle(event));
    frontendLog(`[LocalRPC] ${COMMAND} completed for session ${sessionId}`, 'debug');
    return 'accepted';
  } catch (error) {
    const outcome = classifyTauriSendFailure({ accepted: channel.accepted, error: errorText(error) });
    frontendLog(
      `[LocalRPC] ${COMMAND} failed for session ${sessionId} (${outcome}): ${errorText(error)}`,
      'warn',
    );
    return outcome;
  } finally {
    openChannels.delete(channel);
    channel.end();
  }
}

export function classifyTauriSendFailure({
  accepted,
  error,
}: {
  accepted: boolean;
  error: string;
}): LocalSendOutcome {
  if (accepted) return 'accepted';
  return error.includes(TIMEOUT_TEXT) ? 'timed-out' : 'fallback';
}

class LocalChannel {
  accepted = false;
  /** False while a turn runs that began before this send: another source streams the text of that turn. */
  receivesWholeReply: boolean;
  /** The message to which the streamed text belongs. */
  private messageId: string | undefined;
  private generation: number;
  private readonly typewriter: LiveTypewriter;
  private readonly unregister: () => void;

  constructor(
    private readonly sessionId: string,
    private readonly onDelivered: () => void,
  ) {
    this.receivesWholeReply = !storage.getState().sessions.get(sessionId)?.thinking;
    this.generation = this.currentGeneration();
    this.typewriter = new LiveTypewriter({
      emit: (text) => this.show({ kind: 'text-delta', text, messageId: this.messageId }),
      isStale: () => this.isReplaced(),
    });
    this.unregister = registerLiveTypewriter(sessionId, this.typewriter);
  }

  handle(received: unknown): void {
    const { data: news } = ChannelEventSchema.safeParse(received);
    if (!news || !storage.getState().sessions.has(this.sessionId)) return;
    if (news.event === 'delivered' || news.event === 'stream-start') {
      this.accepted = true;
      this.onDelivered();
    }
    if (news.event === 'stream-start') this.receivesWholeReply = true;
    if (sourceOf(this.sessionId) === this) this.stream(news);
    const activity = localChannelActivityDelta(news.event, Date.now());
    if (activity) storage.getState().applySessionActivity(this.sessionId, activity);
  }

  end(): void {
    this.typewriter.flush();
    this.unregister();
  }

  private stream({ event, data }: z.infer<typeof ChannelEventSchema>): void {
    switch (event) {
      case 'stream-start':
        this.typewriter.clear();
        this.show({ kind: 'stream-start' });
        this.generation = this.currentGeneration();
        return;
      case 'text-delta':
        this.type(data.text, data.messageId);
        return;
      case 'thinking-delta':
        this.show({ kind: 'thinking-delta', text: data.text });
        return;
      case 'stream-end':
        this.typewriter.flush();
        this.show({ kind: 'stream-end' });
        return;
      case 'finished':
        this.typewriter.flush();
        return;
      case 'error':
        this.typewriter.flush();
        if (data.message && data.recoverable) {
          this.show({ kind: 'notice', notice: executorNotice(data.message, true) });
        } else {
          clearLiveText(this.sessionId, 'error');
        }
        return;
      case 'retry':
        this.show({ kind: 'retry-notice', notice: retryNotice(data) });
    }
  }

  private type(text: string, messageId: string | undefined): void {
    if (messageId !== undefined && messageId !== this.messageId) {
      this.typewriter.flush();
      this.messageId = messageId;
      // What the transcript has taken in by now are the messages before this one.
      this.generation = this.currentGeneration();
    }
    if (!this.isReplaced()) this.typewriter.push(text, 0);
  }

  /** The transcript's own records have taken the place of the live text. */
  private isReplaced(): boolean {
    return this.currentGeneration() !== this.generation;
  }

  private currentGeneration(): number {
    return storage.getState().getLiveStreamGeneration(this.sessionId);
  }

  private show(event: LiveStreamEvent): void {
    storage.getState().applyLiveStream(this.sessionId, event);
  }
}
