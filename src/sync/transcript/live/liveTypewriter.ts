/** Releases streamed text evenly, however unevenly it arrives. */
import { type Clock, systemClock } from '@/utils/clock';
import { storage } from '../../store/storage';

/** The shortest interval between releases: screens don't refresh more often. */
const DISPLAY_FRAME_MS = 16;
/** Smooth enough for reading, with half as many renders. */
export const TYPEWRITER_FRAME_MS = 2 * DISPLAY_FRAME_MS;
/** After this many frames, everything that has arrived is on the screen. */
const FRAMES_TO_RELEASE = 8;

export type TypewriterOutput = {
  /** Called with the released pieces, in order. */
  emit(text: string): void;
  /** Once true, nothing more is released. */
  isStale(): boolean;
  /** Called when there is nothing left to release, for whatever reason. */
  onIdle?(): void;
};

export class LiveTypewriter {
  private pending = '';
  private frameMs = 0;
  private releasedAt = 0;
  /** When all of the pending text is due. */
  private dueAt = 0;
  private cancelFrame: (() => void) | null = null;

  constructor(
    private readonly output: TypewriterOutput,
    private readonly clock: Clock = systemClock,
  ) {}

  /** With a `frameMs` of 0, all text that arrives within a frame of the display is released at its end. */
  push(text: string, frameMs: number): void {
    const now = this.clock.now();
    this.pending += text;
    this.frameMs = frameMs;
    this.dueAt = now + frameMs * FRAMES_TO_RELEASE;
    if (this.cancelFrame) return;
    this.releasedAt = now;
    this.awaitFrame();
  }

  flush(): void {
    this.release(this.pending.length);
    this.clear();
  }

  clear(): void {
    this.pending = '';
    if (!this.cancelFrame) return;
    this.cancelFrame();
    this.cancelFrame = null;
    this.output.onIdle?.();
  }

  private awaitFrame(): void {
    const delay = Math.max(this.frameMs, DISPLAY_FRAME_MS);
    this.cancelFrame = this.clock.after(delay, () => this.endFrame());
  }

  private endFrame(): void {
    // Text that arrives within a frame after the last release must not be shown before the frame's end, so that frame
    // is awaited too.
    if (!this.pending || this.output.isStale()) {
      this.clear();
      return;
    }
    const now = this.clock.now();
    // Computed from the time that has passed, since frames are late on a busy device.
    const share = now < this.dueAt ? (now - this.releasedAt) / (this.dueAt - this.releasedAt) : 1;
    this.releasedAt = now;
    this.awaitFrame();
    this.release(Math.ceil(this.pending.length * share));
  }

  private release(length: number): void {
    const { head, tail } = splitAt(this.pending, length);
    this.pending = tail;
    if (head && !this.output.isStale()) this.output.emit(head);
  }
}

/** The part of a text that is shown at once, and the rest, which a typewriter releases. */
export function splitTypewriterHead(text: string): { head: string; tail: string } {
  return splitAt(text, Math.ceil(text.length / FRAMES_TO_RELEASE));
}

/** Never splits a surrogate pair. */
function splitAt(text: string, length: number): { head: string; tail: string } {
  const isHalf = (text.codePointAt(length - 1) ?? 0) > 0xffff;
  const end = isHalf ? length + 1 : length;
  return { head: text.slice(0, end), tail: text.slice(end) };
}

/** The running typewriters, each with the id of its session. */
const running = new Map<LiveTypewriter, string>();

/** Registers a typewriter that releases text into the session's live stream. Returns the function that removes it. */
export function registerLiveTypewriter(sessionId: string, typewriter: LiveTypewriter): () => void {
  running.set(typewriter, sessionId);
  return () => {
    running.delete(typewriter);
  };
}

/**
 * Clears the session's live stream, and the text that was still to be released into it. The reason only documents the
 * call.
 */
export function clearLiveText(sessionId: string, _reason: 'canonical' | 'error'): void {
  for (const [typewriter, ownerId] of [...running]) {
    if (ownerId === sessionId) typewriter.clear();
  }
  storage.getState().clearLiveStream(sessionId);
}
