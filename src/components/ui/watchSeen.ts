/**
 * Tells when buttons can have been seen: once they have stood in the same place for a while. One timer looks at all of
 * them, since a page may have hundreds.
 */
import type { View } from 'react-native';
import { viewElement } from '@/platform/viewElement';
import { visibleInterval } from '@/utils/visibleInterval';

/** Since they appeared or changed by themselves. Longer than a double click. */
const SEEN_AFTER_MS = 800;
/**
 * Since the user's own press has shown or changed them, since they moved, or since the last press on them: whoever taps in
 * a rhythm has not stopped to read.
 */
const CALM_AFTER_MS = 500;
/** What appears later than this after a press was not opened by it. */
const OPENED_WITHIN_MS = 300;
const LOOK_EVERY_MS = 100;
/** After a longer time without a look, the page was hidden or too busy to draw, so that nobody saw more of them. */
const LONGEST_LOOK_MS = 200;
/** What opens moves in for this long, which the time above allows for. */
const COMES_IN_MS = 250;
/** In points. A list that follows its end trembles, since it scrolls by whole pixels. */
const STEADY_WITHIN = 3;

let pressedAt = Number.NEGATIVE_INFINITY;

/** Notes that the user has pressed something, which may be about to show buttons. */
export function notePress(): void {
  pressedAt = performance.now();
}

const isJustPressed = () => performance.now() - pressedAt < OPENED_WITHIN_MS;

/** Counts the scroll events of the page, so that offsets are measured only when they can have changed. */
let scrollEvents = 0;
if (typeof document !== 'undefined') {
  const onScroll = () => {
    scrollEvents += 1;
  };
  document.addEventListener('scroll', onScroll, { capture: true, passive: true });
}

let ownScrolls = 0;

/** Notes that the app scrolls without being asked, as a list does that follows its end. */
export function noteOwnScroll(): void {
  ownScrolls += 1;
}

export type SeenWatch = {
  /** Makes them wait for another moment. */
  postpone(): void;
  /** Whether they have moved since the last look. Only browsers can tell at once. */
  hasJustMoved(): boolean;
  stop(): void;
};

type Place = { x: number; y: number };
/** Where the buttons stood at the last look, and how everything around them was scrolled. */
type Stand = Place & { offset: number; scrollEvents: number; ownScrolls: number };

const isNear = (a: Place, b: Place) => Math.hypot(a.x - b.x, a.y - b.y) < STEADY_WITHIN;

/** `byPress`: only the user's own presses show or change the buttons, as far as their place knows. */
export function watchSeen(view: View, byPress: boolean, onChange: (isSeen: boolean) => void): SeenWatch {
  const element = viewElement(view);
  let leftMs = byPress && isJustPressed() ? CALM_AFTER_MS : SEEN_AFTER_MS;
  const cameAt = performance.now();
  let lookedAt = cameAt;
  let isSeen = false;
  let isOnScreen = true;
  let isOver = false;
  let stood: Stand | null = null;
  let scrolledFrom: Place | null = null;

  const letPass = () => {
    const now = performance.now();
    leftMs -= Math.min(now - lookedAt, LONGEST_LOOK_MS);
    lookedAt = now;
  };
  const postpone = () => {
    letPass();
    leftMs = Math.max(leftMs, CALM_AFTER_MS);
  };
  const report = () => {
    // A look that began earlier may end after the watch.
    if (isOver) return;
    letPass();
    if (isSeen !== leftMs <= 0) {
      isSeen = !isSeen;
      onChange(isSeen);
    }
    setLooking(look, isOnScreen || !isSeen);
  };

  /** Whether they have moved by themselves. Whoever scrolls keeps an eye on them. */
  const hasMoved = (x: number, y: number): boolean => {
    const before = stood;
    const place = { x, y };
    const isSteady = before !== null && isNear(before, place);
    if (isSteady && before.scrollEvents === scrollEvents && element) return false;
    const offset = scrollOffsetOf(view);
    stood = { ...(isSteady ? before : place), offset, scrollEvents, ownScrolls };
    if (!before || isSteady || performance.now() - cameAt < COMES_IN_MS) return false;
    if (offset !== before.offset && ownScrolls === before.ownScrolls) {
      scrolledFrom = before;
      return false;
    }
    // A list that follows its end takes back what else has scrolled it, such as a tool that brings a button into view.
    if (scrolledFrom && isNear(scrolledFrom, place)) return false;
    postpone();
    return true;
  };
  const look = () => {
    if (!isOnScreen) return report();
    const note = (x: number, y: number) => {
      hasMoved(x, y);
      report();
    };
    if (!element) return view.measureInWindow(note);
    const { x, y } = element.getBoundingClientRect();
    note(x, y);
  };

  setLooking(look, true);
  const stopFollowing = followScreen(element, (isThere) => {
    if (isOnScreen === isThere) return;
    isOnScreen = isThere;
    stood = null;
    // Such as the screen below one that was just closed.
    if (isThere && isJustPressed()) postpone();
    report();
  });
  return {
    postpone,
    hasJustMoved: () => {
      if (!element) return false;
      const { x, y } = element.getBoundingClientRect();
      const moved = hasMoved(x, y);
      if (moved) report();
      return moved;
    },
    stop: () => {
      isOver = true;
      stopFollowing();
      setLooking(look, false);
    },
  };
}

const looks = new Set<() => void>();
let stopLooking: (() => void) | null = null;

function setLooking(look: () => void, isNeeded: boolean): void {
  if (isNeeded) looks.add(look);
  else looks.delete(look);
  if (looks.size > 0) {
    stopLooking ??= visibleInterval(() => afterFrame(lookAtAll), LOOK_EVERY_MS);
  } else {
    stopLooking?.();
    stopLooking = null;
  }
}

function lookAtAll(): void {
  for (const look of looks) look();
}

/** By then a list has caught up with what has grown in it, and measuring costs least. */
function afterFrame(look: () => void): void {
  requestAnimationFrame(() => setTimeout(look));
}

type Follower = (isOnScreen: boolean) => void;

const followers = new WeakMap<Element, Follower>();
let screenObserver: IntersectionObserver | null = null;

/** Tells when the element comes onto the screen or leaves it. Only browsers do. */
function followScreen(element: HTMLElement | null, follower: Follower): () => void {
  if (!element) return () => {};
  screenObserver ??= new IntersectionObserver((entries) => {
    for (const { target, isIntersecting } of entries) followers.get(target)?.(isIntersecting);
  });
  followers.set(element, follower);
  screenObserver.observe(element);
  return () => {
    screenObserver?.unobserve(element);
    followers.delete(element);
  };
}

/** How far everything is scrolled in which the view lies. */
function scrollOffsetOf(view: unknown): number {
  let offset = 0;
  if (typeof HTMLElement === 'undefined' || !(view instanceof HTMLElement)) return offset;
  for (let part: Element | null = view; part; part = part.parentElement) {
    offset += part.scrollLeft + part.scrollTop;
  }
  return offset;
}
