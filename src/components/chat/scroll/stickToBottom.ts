/** Keeps a scrolling element of the document at its end until the reader leaves it, and again when they come back. */
import { canPin, emptyPinGuardState, type PinReason, recordPin, releaseExpiredBackoff } from './pinGuard';
import { canScroll, isAtTail, nextFollowState, type TailMetrics, tailDistancePx } from './tailMetrics';

/** This long after the last pin that was needed, no more animation frames are requested. */
export const FRAME_SYNC_QUIET_MS = 1000;
/** A scroll event this close to the last write, and this soon after it, is that write's echo. */
export const WEB_ECHO_WINDOW_MS = 1500;
export const WEB_ECHO_TOLERANCE_PX = 2;
/** A touch clicks a moment after the finger is up. */
const CLICK_WITHIN_MS = 100;

export type ScrollingElement = TailMetrics & {
  style: { overflowAnchor: string };
  /** Not `scrollTo`, which a scroll view replaces on its element with one that takes other options. */
  scrollBy(options: { top: number; behavior: 'smooth' }): void;
};

export type StickToBottomPorts<Element> = {
  now(): number;
  /** Returns the function that cancels the frame. */
  nextFrame(run: () => void): () => void;
  /**
   * Reports scrolling, each new size of the element or its content, and each change of its nodes and texts. The latter
   * comes before the next event, so that no press meets content that has grown and isn't followed yet. `pressed` says
   * whether a mouse button or a finger is down on the element, and may repeat that there is none.
   */
  watch(
    element: Element,
    listeners: { scrolled(): void; resized(): void; changed(): void; pressed(isDown: boolean): void },
  ): () => void;
};

export function shouldKeepFrameSync(now: number, lastActive: number): boolean {
  return now - lastActive < FRAME_SYNC_QUIET_MS;
}

export class StickToBottom<Element extends ScrollingElement> {
  private element: Element | null = null;
  private unwatch: (() => void) | null = null;
  private last = { scrollTop: 0, clientHeight: 0, scrollHeight: 0 };
  private lastWrite: { top: number; at: number } | null = null;
  private cancelFrame: (() => void) | null = null;
  private lastActive = 0;
  private pinGuard = emptyPinGuardState();
  /** Until then the offset stays, so that what a pointer presses or selects doesn't move away. */
  private held = { top: 0, until: 0 };

  constructor(
    private readonly ports: StickToBottomPorts<Element>,
    private following: boolean,
  ) {}

  isFollowing(): boolean {
    return this.following;
  }

  /** Null detaches the element. */
  attach(element: Element | null): void {
    if (element === this.element) return;
    this.unwatch?.();
    this.unwatch = null;
    this.stopFrames();
    this.element = element;
    if (!element) return;
    this.unwatch = this.ports.watch(element, {
      scrolled: () => this.judgeScroll(),
      resized: () => this.keepAtEnd(),
      changed: () => this.contentChanged(),
      pressed: (isDown) => {
        if (isDown) this.held = { top: element.scrollTop, until: Number.POSITIVE_INFINITY };
        else this.held.until = Math.min(this.held.until, this.ports.now() + CLICK_WITHIN_MS);
      },
    });
    this.notePlace(element);
    this.setFollowing(this.following);
    if (this.following) this.pin('explicit');
  }

  scrollToBottom(behavior: 'auto' | 'smooth' = 'auto'): void {
    this.setFollowing(true);
    if (behavior === 'smooth') this.glideToEnd();
    else this.pin('explicit');
  }

  releaseFollowing(): void {
    this.lastWrite = null;
    this.setFollowing(false);
  }

  /** Decides by the offset whether the list still follows. An offset is judged once, however often this is called. */
  judgeScroll(): void {
    this.judge(false);
  }

  private judge(hasContentMoved: boolean): void {
    const { element, lastWrite } = this;
    // A screen beneath another one has no height, and would count as one that can't scroll.
    if (!element || element.clientHeight === 0) return;
    const { scrollTop } = element;
    if (scrollTop === this.last.scrollTop) return;
    const isEcho =
      lastWrite !== null &&
      this.ports.now() - lastWrite.at <= WEB_ECHO_WINDOW_MS &&
      Math.abs(scrollTop - lastWrite.top) <= WEB_ECHO_TOLERANCE_PX;
    if (!isEcho) this.lastWrite = null;
    // An element that gets taller reduces the offset, as when the composer below it is emptied. When a keyboard closes, it
    // reduces it by more than it has grown in the end, since the tab bar comes back.
    const isTaller = this.following && element.clientHeight > this.last.clientHeight;
    this.setFollowing(
      nextFollowState(this.following, {
        movedDown: isTaller || hasContentMoved || scrollTop >= this.last.scrollTop,
        distance: tailDistancePx(element),
        isEcho,
        scrollable: canScroll(element),
      }),
    );
    this.notePlace(element);
  }

  /**
   * Content that shrinks reduces the offset. Between two scroll events, this distinguishes it from the reader's
   * scrolling: the element is still at its end, or has another height if something has grown in its place by now.
   */
  contentChanged(): void {
    const { element } = this;
    if (!element || !this.following) return;
    this.judge(element.scrollHeight !== this.last.scrollHeight);
    this.keepAtEnd();
  }

  private keepAtEnd(): void {
    const { element } = this;
    if (!element || !this.following) return;
    this.startFrames();
    if (isAtTail(tailDistancePx(element))) this.notePlace(element);
    else this.pin('auto');
  }

  private notePlace(element: Element): void {
    const { scrollTop, clientHeight, scrollHeight } = element;
    // The content shrank, and the offset with it. When it grows again, the same pin is needed again, and is no fight
    // with the list.
    const hasShrunk = scrollTop < this.last.scrollTop && isAtTail(tailDistancePx(element));
    if (hasShrunk) this.pinGuard = emptyPinGuardState();
    this.last = { scrollTop, clientHeight, scrollHeight };
  }

  private setFollowing(following: boolean): void {
    if (following && !this.following) this.pinGuard = emptyPinGuardState();
    this.following = following;
    // The browser's scroll anchoring keeps a reader's place, but would hold back a list that follows its end.
    if (this.element) this.element.style.overflowAnchor = following ? 'none' : 'auto';
    if (following) this.startFrames();
    else this.stopFrames();
  }

  private pin(reason: PinReason): void {
    const { element } = this;
    if (!element) return;
    const end = element.scrollHeight - element.clientHeight;
    if (end < 0) return;
    const now = this.ports.now();
    const from = element.scrollTop;
    const isHeld = reason === 'auto' && now < this.held.until;
    // Content that shrinks for a moment, as when an answer ends, reduces the offset of a held list too.
    const target = isHeld ? Math.min(end, this.held.top) : end;
    this.pinGuard = releaseExpiredBackoff(this.pinGuard, now);
    if ((!isHeld || from < target) && canPin(this.pinGuard, now, reason)) {
      element.scrollTop = target;
      this.pinGuard = recordPin(this.pinGuard, { from, target }, now, reason);
      // Read back, since the element rounds and clamps it.
      this.lastWrite = { top: element.scrollTop, at: now };
    }
    this.notePlace(element);
  }

  private glideToEnd(): void {
    const { element } = this;
    if (!element) return;
    const top = element.scrollHeight - element.clientHeight;
    this.lastWrite = { top, at: this.ports.now() };
    this.notePlace(element);
    this.pinGuard = emptyPinGuardState();
    element.scrollBy({ top: top - element.scrollTop, behavior: 'smooth' });
  }

  private startFrames(): void {
    if (!this.element) return;
    this.lastActive = this.ports.now();
    this.cancelFrame ??= this.ports.nextFrame(() => this.syncFrame());
  }

  private stopFrames(): void {
    this.cancelFrame?.();
    this.cancelFrame = null;
  }

  /** Repeats a pin that the guard or a pointer held up, and follows growth that no observer reports. */
  private syncFrame(): void {
    this.cancelFrame = null;
    const now = this.ports.now();
    if (!this.element) return;
    if (isAtTail(tailDistancePx(this.element))) {
      // Measuring has reduced the offset for content that shrank, which may grow again within this frame.
      this.notePlace(this.element);
    } else {
      this.pin('auto');
      this.lastActive = now;
    }
    if (shouldKeepFrameSync(now, this.lastActive)) {
      this.cancelFrame = this.ports.nextFrame(() => this.syncFrame());
    }
  }
}
