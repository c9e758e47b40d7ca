/**
 * The state of the controlled computer, and the commands to it. It outlives a single link: when the connection is lost,
 * the next link replaces it.
 */
import { createStore } from 'zustand/vanilla';
import { systemClock } from '@/utils/clock';
import { errorText } from '@/utils/errorText';
import type { Size } from '@/utils/letterbox';
import {
  CONTROL_TOPIC,
  clipboardSetFrames,
  encodeFrame,
  frames,
  type RemoteControlFrame,
  validateFrame,
} from './remoteFrames';
import { createRemoteLink, type LinkState, type RemoteLink, type RemoteVideo } from './remoteLink';
import {
  ClipboardReassembler,
  decodeStatus,
  type RemoteClipboard,
  type RemoteStatus,
  STATUS_TOPIC,
} from './remoteStatus';

const PING_INTERVAL_MS = 2000;
const MAX_PENDING_PINGS = 10;
/** After this time the user has moved on, and may have copied something else. */
const CLIPBOARD_ANSWER_WITHIN_MS = 30_000;

export type RemoteLinkState = {
  state: LinkState;
  video: RemoteVideo | null;
  /** The time between the last ping and its answer. */
  latencyMs: number | null;
  /** The reason why the computer refused the last command. */
  rejected: string | null;
  /** True when the computer has left the room, or has reported the end of the session. */
  ended: boolean;
  /** The reason why the room couldn't be joined. */
  error: string | null;
  clipboard: RemoteClipboard | null;
  clipboardError: { seq: number; reason: string } | null;
  /** Reports that the focus has moved to a text field, or away from one. `seq` counts these reports. */
  remoteFocus: { seq: number; editable: boolean } | null;
};

export class RemoteConnection {
  readonly store = createStore<RemoteLinkState>(() => ({
    state: 'idle',
    video: null,
    latencyMs: null,
    rejected: null,
    ended: false,
    error: null,
    clipboard: null,
    clipboardError: null,
    remoteFocus: null,
  }));
  private readonly reassembler = new ClipboardReassembler();
  private readonly pings = new Map<unknown, number>();
  private link: RemoteLink | null = null;
  /** Resolves when the last frame was sent. The next one waits for it, so that all arrive in order. */
  private sending = Promise.resolve();
  /**
   * The release of a pressed button, until it has been sent. Without it, the button would stay down on the computer.
   */
  private release: RemoteControlFrame | null = null;
  private lastPing = 0;
  private lastRequest = 0;
  /** The clipboard requests that the computer may still answer, by their number. */
  private readonly requests = new Map<number, { type: 'get' | 'set'; until: number }>();
  private focusReports = 0;
  private closeLink = () => {};

  /** Replaces the previous link. The last picture stays until the new room shows another. */
  open(url: string, token: string): void {
    this.close();
    const link = createRemoteLink();
    this.link = link;
    // Frames for the old room may still be waiting for its timeout.
    this.sending = Promise.resolve();
    this.requests.clear();
    const set = (change: Partial<RemoteLinkState>) => {
      if (this.link === link) this.store.setState(change);
    };
    set({ state: 'connecting', ended: false, error: null, rejected: null });
    link
      .connect(url, token, {
        state: (state) => {
          set({ state });
          if (state === 'connected' && this.link === link && this.release) this.send(this.release);
        },
        video: (video) => set({ video }),
        hostLeft: () => set({ ended: true }),
        data: (bytes, topic) => {
          if (topic === STATUS_TOPIC && this.link === link) this.receive(bytes);
        },
      })
      .catch((error) => set({ state: 'disconnected', error: errorText(error) }));
    const timer = setInterval(() => this.ping(link), PING_INTERVAL_MS);
    this.closeLink = () => {
      clearInterval(timer);
      this.link = null;
      link.disconnect();
    };
  }

  close(): void {
    this.closeLink();
    this.closeLink = () => {};
  }

  /** Drops invalid frames, and all frames while there is no link. */
  readonly send = (frame: RemoteControlFrame): void => {
    const { link } = this;
    if (!link || validateFrame(frame) !== null) return;
    if (frame.type === 'mouse_down') this.release = null;
    if (frame.type === 'mouse_up') this.release = frame;
    const bytes = encodeFrame(frame);
    this.sending = this.sending
      .then(() => link.send(bytes, CONTROL_TOPIC))
      .then(() => {
        if (this.release === frame) this.release = null;
      })
      .catch(() => {
        // A lost frame doesn't stop those that follow.
      });
  };

  /** Returns false when the text can't be sent. */
  readonly clipboardSet = (text: string, paste: boolean): boolean => {
    if (!this.link) return false;
    const parts = clipboardSetFrames(text, paste, this.newRequest('set'));
    for (const part of parts ?? []) this.send(part);
    return parts !== null;
  };

  /** Returns the number that the answer will contain. */
  readonly clipboardGet = (copyFirst: boolean): number => {
    const seq = this.newRequest('get');
    this.send(frames.clipboardGet(copyFirst, seq));
    return seq;
  };

  private newRequest(type: 'get' | 'set'): number {
    this.requests.set(++this.lastRequest, { type, until: systemClock.now() + CLIPBOARD_ANSWER_WITHIN_MS });
    return this.lastRequest;
  }

  /** The type of the pending request with this number, or null. */
  private openRequest(seq: number): 'get' | 'set' | null {
    const request = this.requests.get(seq);
    return request && systemClock.now() <= request.until ? request.type : null;
  }

  readonly setVideoSize = ({ width, height }: Size): void => {
    const { video } = this.store.getState();
    const isNew = video && (video.size?.width !== width || video.size.height !== height);
    if (width > 0 && height > 0 && isNew) {
      this.store.setState({ video: { ...video, size: { width, height } } });
    }
  };

  /** Doesn't wait for other frames, because it measures the network. */
  private ping(link: RemoteLink): void {
    const seq = ++this.lastPing;
    this.pings.set(seq, systemClock.now());
    if (this.pings.size > MAX_PENDING_PINGS) this.pings.delete(this.pings.keys().next().value);
    link.send(encodeFrame(frames.ping(seq)), CONTROL_TOPIC).catch(() => {
      // The previous latency stays.
    });
  }

  private receive(bytes: Uint8Array): void {
    const status = decodeStatus(bytes);
    const change = status && this.changeBy(status);
    if (change) this.store.setState(change);
  }

  private changeBy(status: RemoteStatus): Partial<RemoteLinkState> | null {
    switch (status.type) {
      case 'pong': {
        const sentAt = this.pings.get(status.seq);
        this.pings.delete(status.seq);
        return sentAt === undefined ? null : { latencyMs: Math.round(systemClock.now() - sentAt) };
      }
      case 'rejected':
        return { rejected: status.reason };
      case 'ended':
        return { ended: true };
      case 'clipboard': {
        // The text is copied to this device's clipboard, where the computer may only write on request.
        if (this.openRequest(status.seq) !== 'get') return null;
        const clipboard = this.reassembler.push(status);
        if (clipboard) this.requests.delete(status.seq);
        return clipboard && { clipboard };
      }
      case 'focus':
        return { remoteFocus: { seq: ++this.focusReports, editable: status.editable } };
      case 'clipboard_error':
        if (!this.openRequest(status.seq)) return null;
        this.requests.delete(status.seq);
        return { clipboardError: { seq: status.seq, reason: status.reason } };
    }
  }
}
