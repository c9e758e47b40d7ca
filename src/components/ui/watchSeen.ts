/** Tells when buttons can have been seen where they are. */
import type { View } from 'react-native';
import { watchAppState, watchWindowBlur, watchWindowFocus } from '@/platform/appState';
import { viewElement } from '@/platform/viewElement';
import { afterFrame, lookRegularly } from './regularLooks';

/**
 * Since they appeared, changed or came onto the screen by themselves, and since a press that came too early: whoever
 * taps in a rhythm has not stopped to read.
 */
const SEEN_AFTER_MS = 800;
/** Since the user's own press has shown or changed them, or brought the window back, and since they jumped. */
const CALM_AFTER_MS = 500;
/** Since the user has scrolled them there, who then waits for them. The eye needs as long for the next line. */
const NOTICED_AFTER_MS = 250;
/** What appears or moves later than this after a press, or after scrolling, was not caused by it. */
const CAUSED_WITHIN_MS = 300;
const REMEMBERED_MS = 1000;
/** What opens moves in for this long, which the times above allow for. */
const COMES_IN_MS = 250;
/** What moves by no more than a line of text is still in the same place, as below an answer that is being written. In points. */
const LINE = 28;
/** A hand that clicks on one place moves the pointer a little, and a finger hits beside the edge of a button. */
const HAND = 12;
/** The press that brings a window to the front comes right after the window's focus. */
const SAME_PRESS_MS = 50;

type Place = { x: number; y: number };
type Box = Place & { width: number; height: number };

const BUTTONS = 'button,a,[tabindex]';

const distance = (a: Place, b: Place) => Math.hypot(a.x - b.x, a.y - b.y);
const centre = ({ x, y, width, height }: Box) => ({ x: x + width / 2, y: y + height / 2 });
const isNear = (a: Box, b: Box) => distance(centre(a), centre(b)) <= LINE;
const lies = (place: Place, { x, y, width, height }: Box, beside = 0) =>
  place.x >= x - beside &&
  place.x <= x + width + beside &&
  place.y >= y - beside &&
  place.y <= y + height + beside;
const isJust = (time: number) => performance.now() - time < CAUSED_WITHIN_MS;

let pressedAt = Number.NEGATIVE_INFINITY;
let scrolledAt = Number.NEGATIVE_INFINITY;
let returnedAt = Number.NEGATIVE_INFINITY;
/** Where the pointer is, and since when it may have been there. */
let pointer = { x: 0, y: 0, at: 0, since: 0, isInFrame: false };

/** Notes that the user has pressed something, which may be about to show buttons. */
export function notePress(): void {
  pressedAt = performance.now();
}

/** Notes that the user scrolls. */
export function noteScroll(): void {
  scrolledAt = performance.now();
}

/** For the scroll views of phones, where no event of the whole window tells that the user scrolls. */
export const USER_SCROLL =
  typeof document === 'undefined'
    ? { onScrollBeginDrag: noteScroll, onScrollEndDrag: noteScroll, onMomentumScrollEnd: noteScroll }
    : {};

function notePointer({ type, clientX: x, clientY: y, pointerType, target }: PointerEvent): void {
  const at = performance.now();
  // A finger shows where it is only while it touches.
  const isTouch = pointerType === 'touch';
  const wasInFrame = isTouch ? document.activeElement instanceof HTMLIFrameElement : pointer.isInFrame;
  const rests = distance(pointer, { x, y }) < HAND && (!isTouch || at - pointer.at < CALM_AFTER_MS);
  const place = rests ? pointer : { x, y, since: at };
  pointer = {
    ...place,
    at,
    // What the pointer does in a framed page isn't told.
    since: wasInFrame && (type === 'pointerdown' || !isTouch) ? Number.NEGATIVE_INFINITY : place.since,
    isInFrame: target instanceof HTMLIFrameElement,
  };
}

if (typeof document !== 'undefined') {
  const listen = { capture: true, passive: true };
  // Nothing else tells the user's scrolling from that of the app, or of a framed page that focuses a part of itself.
  for (const type of ['wheel', 'touchmove']) document.addEventListener(type, noteScroll, listen);
  for (const type of ['pointerover', 'pointermove', 'pointerdown'] as const) {
    document.addEventListener(type, notePointer, listen);
  }
  const noteReturn = () => {
    returnedAt = performance.now();
  };
  watchAppState((isActive) => isActive && noteReturn());
  // The focus also leaves the page for a frame in it.
  let isAway = false;
  watchWindowBlur(() => {
    isAway = !document.hasFocus();
  });
  watchWindowFocus(() => {
    if (isAway) noteReturn();
    isAway = false;
  });
}

/** Where the visible buttons are until the next look. Null while they come in. */
type Look = { at: number; boxes: ReadonlyMap<unknown, Box> | null };

export type SeenWatch = {
  /** Whether the press that the pointer begins on this part of them can be meant for it. Only browsers can look at once. */
  isMeant(target: Element): boolean;
  isOnScreen(): boolean;
  /** They take the next press, since it needs no pointer. */
  accept(): void;
  /** A press has come too early, so that they wait for another moment. */
  refuse(): void;
  stop(): void;
};

/**
 * "moved" are those that were seen elsewhere, and "refused" those that have to be seen anew because of a press that came
 * too early.
 */
export type SeenState = 'unseen' | 'moved' | 'refused' | 'seen';

/** `byPress`: only the user's own presses show or change the buttons, as far as their place knows. */
export function watchSeen(view: View, byPress: boolean, onChange: (state: SeenState) => void): SeenWatch {
  const element = viewElement(view);
  const cameAt = performance.now();
  let neededMs = byPress && isJust(pressedAt) ? CALM_AFTER_MS : SEEN_AFTER_MS;
  let state: SeenState = 'unseen';
  let isOnScreen = true;
  let isOver = false;
  /** Whether some of them were not visible before, while others were. */
  let isUncovered = false;
  /** Newest last. */
  let looks: readonly Look[] = [];

  const timeOf = (counts: (boxes: ReadonlyMap<unknown, Box>) => boolean) =>
    looks.reduce((sum, { at, boxes }, index) => {
      if (boxes && !counts(boxes)) return sum;
      const until = looks[index + 1]?.at ?? performance.now();
      // Nobody sees anything in a page that is hidden.
      return sum + until - (returnedAt < until ? Math.max(at, returnedAt) : at);
    }, 0);

  const setState = (next: SeenState) => {
    if (state === next) return;
    state = next;
    onChange(next);
  };
  const waitForNew = () => {
    neededMs = isJust(scrolledAt) ? NOTICED_AFTER_MS : isJust(pressedAt) ? CALM_AFTER_MS : SEEN_AFTER_MS;
  };
  const judge = (boxes: ReadonlyMap<unknown, Box>) => {
    // A look that began earlier may end after the watch.
    if (isOver) return;
    const at = performance.now();
    const before = looks.at(-1)?.boxes;
    if (before && [...boxes.keys()].some((button) => !before.has(button))) {
      isUncovered = true;
      waitForNew();
    }
    looks = [
      ...looks.filter((_, index) => (looks[index + 1]?.at ?? at) > at - REMEMBERED_MS),
      { at, boxes: at - cameAt < COMES_IN_MS ? null : boxes },
    ];
    const seenMs = Math.min(
      ...[...boxes].map(([button, box]) =>
        timeOf((earlier) => {
          const there = earlier.get(button);
          return there !== undefined && isNear(there, box);
        }),
      ),
      timeOf(() => true),
    );
    // A list that follows its end may tremble meanwhile, which the eye bears.
    const neededHereMs = isUncovered ? neededMs : Math.min(neededMs, CALM_AFTER_MS);
    if (seenMs >= neededHereMs && timeOf(() => true) >= neededMs) {
      isUncovered = false;
      neededMs = Math.min(neededMs, NOTICED_AFTER_MS);
      setState('seen');
    } else if (state === 'seen' && neededMs > NOTICED_AFTER_MS) {
      setState('unseen');
    } else if (state === 'seen' || state === 'moved') {
      neededMs = isJust(scrolledAt)
        ? NOTICED_AFTER_MS
        : Math.max(neededMs, state === 'seen' ? CALM_AFTER_MS : 0);
      setState('moved');
    }
  };
  let measured: ReadonlyMap<unknown, Box> | null = null;
  const look = (isStill = false) => {
    if (element) {
      if (!isStill || !measured) measured = visibleButtons(element);
      judge(measured);
    } else {
      view.measureInWindow((x, y, width, height) => judge(new Map([[view, { x, y, width, height }]])));
    }
  };
  let stopLooking = lookRegularly(look);
  const noteScreen = (isThere: boolean) => {
    if (isOnScreen === isThere) return;
    isOnScreen = isThere;
    stopLooking();
    if (isThere) stopLooking = lookRegularly(look);
    setState('unseen');
    looks = [];
    waitForNew();
    // The time until the next look would be lost for whoever has scrolled here and presses.
    if (isThere) look();
  };

  /** Whether the pointer was there first: for something else, whose place a button has taken. */
  const hasTakenPlace = (button: Element | null) => {
    const isUnder = (boxes: ReadonlyMap<unknown, Box>) => {
      const box = boxes.get(button);
      return box !== undefined && lies(pointer, box, HAND);
    };
    const others = looks.filter(({ boxes }) => boxes && !isUnder(boxes));
    const wasThere = others.some(({ at }) => pointer.since < at);
    const wasOther = others.some(({ boxes }) =>
      [...(boxes?.values() ?? [])].some((box) => lies(pointer, box)),
    );
    return timeOf(isUnder) < (wasThere ? CALM_AFTER_MS : wasOther ? NOTICED_AFTER_MS : 0);
  };

  /** Whether the pointer is where the button has been all the time, as when a shorter label moves the others. */
  const staysThere = (button: Element | null) =>
    timeOf((boxes) => {
      const box = boxes.get(button);
      return box !== undefined && lies(pointer, box);
    }) >= neededMs;

  afterFrame(look);
  const stopFollowing = followScreen(element, noteScreen);
  return {
    isMeant: (target) => {
      // A list that follows its end may be about to take back what has just moved them, before anyone sees it.
      const isWhereSeen = [...(looks.at(-1)?.boxes?.values() ?? [])].some((box) => lies(pointer, box, HAND));
      if (state !== 'seen' || !isWhereSeen) {
        // The browser tells later that they are on the screen.
        noteScreen(true);
        look();
      }
      const backForMs = performance.now() - returnedAt;
      const isBack = backForMs > SAME_PRESS_MS && backForMs < CALM_AFTER_MS;
      const button = target.closest(BUTTONS);
      return (state === 'seen' || staysThere(button)) && !isBack && !hasTakenPlace(button);
    },
    isOnScreen: () => isOnScreen,
    accept: () => {
      looks = [{ at: performance.now() - REMEMBERED_MS, boxes: null }];
      setState('seen');
    },
    refuse: () => {
      looks = [];
      neededMs = SEEN_AFTER_MS;
      setState('refused');
    },
    stop: () => {
      isOver = true;
      stopFollowing();
      stopLooking();
    },
  };
}

/** Without those that something else covers, such as a toast, or the edge of the list in which they lie. */
function visibleButtons(row: HTMLElement): Map<unknown, Box> {
  const boxes = new Map<unknown, Box>();
  for (const button of row.querySelectorAll(BUTTONS)) {
    const box = button.getBoundingClientRect();
    const isVisible = [0.5, 0.1, 0.9].some((part) => {
      const top = document.elementFromPoint(box.x + box.width * part, box.y + box.height / 2);
      return !top || row.contains(top);
    });
    if (isVisible) boxes.set(button, box);
  }
  return boxes;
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
