/**
 * Tells when buttons can have been seen where they are. One timer looks at all of them, since a page may have hundreds.
 */
import type { View } from 'react-native';
import { viewElement } from '@/platform/viewElement';
import { visibleInterval } from '@/utils/visibleInterval';

/**
 * Since they appeared, changed or came onto the screen by themselves, and since a press that came too early: whoever
 * taps in a rhythm has not stopped to read.
 */
const SEEN_AFTER_MS = 800;
/** Since the user's own press has shown or changed them, since they jumped, or since a press on something else at their place. */
const CALM_AFTER_MS = 500;
/** Since the user has scrolled them there, who then waits for them. */
const SCROLLED_AFTER_MS = 250;
/** What appears or moves later than this after a press, or after scrolling, was not caused by it. */
const CAUSED_WITHIN_MS = 300;
const LOOK_EVERY_MS = 100;
/** After a longer time without a look, the page was hidden or too busy to draw, so that nobody saw more of them. */
const LONGEST_LOOK_MS = 200;
/** What opens moves in for this long, which the time above allows for. */
const COMES_IN_MS = 250;
/** The eye follows what moves by no more than a line of text, as below an answer that is being written. In points. */
const JUMP = 28;
const FOLLOWED_PER_MS = 0.1;

type Place = { x: number; y: number };

const distance = (a: Place, b: Place) => Math.hypot(a.x - b.x, a.y - b.y);
const isJust = (time: number) => performance.now() - time < CAUSED_WITHIN_MS;

/** `area`: the guarded buttons among which it was. */
type Press = Place & { area: Element | null };

let pressed: { at: number; press?: Press } = { at: Number.NEGATIVE_INFINITY };
let scrolledAt = Number.NEGATIVE_INFINITY;

/** Notes that the user has pressed something, which may be about to show buttons. A key has no place. */
export function notePress(press?: Press): void {
  pressed = { at: performance.now(), press };
}

/** Whether the user has just pressed something else at the same place, and may go on. */
export function isRepeated(press: Press): boolean {
  const last = pressed.press;
  if (!last || performance.now() - pressed.at > CALM_AFTER_MS) return false;
  return last.area !== press.area && distance(last, press) < JUMP;
}

// Nothing else tells the user's scrolling from that of the app, or of a framed page that focuses a part of itself.
if (typeof document !== 'undefined') {
  const noteScroll = () => {
    scrolledAt = performance.now();
  };
  const listen = { capture: true, passive: true };
  document.addEventListener('wheel', noteScroll, listen);
  document.addEventListener('touchmove', noteScroll, listen);
}

export type SeenWatch = {
  /** Whether they can have been seen where they are now. Only browsers can look at once. */
  look(): boolean;
  /** The press of a key needs no pointer there. */
  isOnScreen(): boolean;
  /** A press has come too early, so that they wait for another moment. */
  refuse(): void;
  stop(): void;
};

/** "refused" are those that have to be seen anew because of a press that came too early. */
export type SeenState = 'unseen' | 'seen' | 'refused';

/** `byPress`: only the user's own presses show or change the buttons, as far as their place knows. */
export function watchSeen(view: View, byPress: boolean, onChange: (state: SeenState) => void): SeenWatch {
  const element = viewElement(view);
  const cameAt = performance.now();
  let leftMs = byPress && isJust(pressed.at) ? CALM_AFTER_MS : SEEN_AFTER_MS;
  let lookedAt = cameAt;
  let isSeen = false;
  let isOnScreen = true;
  let isOver = false;
  /** Where the eyes are that look at them. */
  let eyes: Place | null = null;

  const letPass = () => {
    const now = performance.now();
    const passedMs = Math.min(now - lookedAt, LONGEST_LOOK_MS);
    lookedAt = now;
    leftMs -= passedMs;
    return passedMs;
  };
  const wait = (ms: number) => {
    letPass();
    leftMs = Math.max(leftMs, ms);
  };
  const waitAtNewPlace = (ms: number) => wait(isJust(scrolledAt) ? SCROLLED_AFTER_MS : ms);
  const follow = (place: Place, passedMs: number) => {
    const away = eyes ? distance(eyes, place) : 0;
    if (!eyes || away > JUMP) {
      if (eyes && performance.now() - cameAt > COMES_IN_MS) waitAtNewPlace(CALM_AFTER_MS);
      eyes = place;
    } else if (away > 0) {
      const part = Math.min(1, (passedMs * FOLLOWED_PER_MS) / away);
      eyes = { x: eyes.x + (place.x - eyes.x) * part, y: eyes.y + (place.y - eyes.y) * part };
    }
  };
  const judge = (place: Place | null) => {
    // A look that began earlier may end after the watch.
    if (isOver) return;
    const passedMs = letPass();
    if (place) follow(place, passedMs);
    if (isSeen !== leftMs <= 0) {
      isSeen = !isSeen;
      onChange(isSeen ? 'seen' : 'unseen');
    }
    setLooking(look, isOnScreen || !isSeen);
  };
  const look = () => {
    if (!isOnScreen) judge(null);
    else if (element) judge(element.getBoundingClientRect());
    else view.measureInWindow((x, y) => judge({ x, y }));
  };
  const noteScreen = (isThere: boolean) => {
    if (isOnScreen === isThere) return;
    isOnScreen = isThere;
    eyes = null;
    if (isThere) waitAtNewPlace(isJust(pressed.at) ? CALM_AFTER_MS : SEEN_AFTER_MS);
    look();
  };

  setLooking(look, true);
  const stopFollowing = followScreen(element, noteScreen);
  return {
    look: () => {
      // The browser tells later that they are on the screen.
      noteScreen(true);
      if (element) look();
      return isSeen;
    },
    isOnScreen: () => isOnScreen,
    refuse: () => {
      wait(SEEN_AFTER_MS);
      isSeen = false;
      onChange('refused');
      look();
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
