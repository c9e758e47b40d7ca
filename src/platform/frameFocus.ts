/**
 * Keeps the keyboard where the user has put it. The scripts of a framed page can take the focus at any time, also behind a
 * dialog or in a hidden conversation, and the page would get what is typed elsewhere. Chromium has no attribute that prevents
 * this: `inert` doesn't. So the focus only stays in a frame after a press in it, after the Tab key, or when the app put it there.
 */
import type { RefObject } from 'react';
import { systemClock } from '@/utils/clock';

type KeptFrame = {
  frame: RefObject<HTMLIFrameElement | null>;
  /** Removes the page. */
  stop: () => void;
};

/** A press is reported a little later than the focus that it moves. */
const REPORT_MS = 60;
/** A busy page reports a press when its frame has lost the focus already. */
const LATE_REPORT_MS = 3000;
const LOOK_MS = 20;
const AWAY_LOOK_MS = 500;
/** How long after the Tab key the focus may move. */
const TAB_MS = 300;
/** Each theft may cost a letter. All pages share the limit, since an answer can contain many. */
const MAX_THEFTS = 3;
const THEFT_COUNTS_MS = 60_000;

const kept = new Set<KeptFrame>();
let thefts: readonly { frame: Element; at: number }[] = [];
/** The element that has the focus by right. */
let owner: Element | null = null;
/** The frame of the last press, unless something outside of it was pressed or focused since. */
let pressed: Element | null = null;
/** The last key, if it was Tab and has moved the focus nowhere yet. */
let tab: { at: number; event?: KeyboardEvent } | null = null;
let entered: { frame: Element; at: number } | null = null;
let looking: ReturnType<typeof setTimeout> | undefined;

/** For a page that reports what is pressed in it. Returns the function that ends this. */
export function keepFocusOutOf(frame: KeptFrame['frame'], stop: () => void): () => void {
  listen();
  const page = { frame, stop };
  kept.add(page);
  return () => kept.delete(page);
}

export function notePressIn(frame: HTMLIFrameElement): void {
  pressed = frame;
  const now = systemClock.now();
  const mistake = thefts.find((theft) => theft.frame === frame && now - theft.at < LATE_REPORT_MS);
  if (!mistake || document.activeElement === frame) return;
  thefts = thefts.filter((theft) => theft !== mistake);
  frame.focus();
}

/** Returns false for a key that was meant for another view, because the page had taken the focus. */
export function noteKeyIn(frame: HTMLIFrameElement, isTab: boolean): boolean {
  if (owner !== frame && pressed !== frame) return false;
  tab = isTab ? { at: systemClock.now() } : null;
  return true;
}

let isListening = false;
function listen(): void {
  if (isListening) return;
  isListening = true;
  const { focus } = HTMLElement.prototype;
  // A dialog that closes returns the focus in this way.
  HTMLIFrameElement.prototype.focus = function (options) {
    owner = this;
    focus.call(this, options);
  };
  const forget = () => {
    pressed = null;
    tab = null;
  };
  window.addEventListener('pointerdown', forget, true);
  window.addEventListener(
    'focusin',
    ({ target }) => {
      if (!(target instanceof Element) || target instanceof HTMLIFrameElement) return;
      owner = target;
      forget();
    },
    true,
  );
  window.addEventListener(
    'keydown',
    (event) => {
      forget();
      if (event.key === 'Tab') tab = { at: systemClock.now(), event };
    },
    true,
  );
  window.addEventListener('blur', look);
}

/** Looks again while a frame has the focus, since another frame can take it from there without any event here. */
function look(): void {
  clearTimeout(looking);
  const frame = document.activeElement;
  const page = [...kept].find((other) => other.frame.current === frame);
  if (!page || !(frame instanceof HTMLIFrameElement)) {
    // A page that takes the focus now would have it when the user comes back to the window.
    if (!document.hasFocus()) looking = setTimeout(look, AWAY_LOOK_MS);
    return;
  }
  const now = systemClock.now();
  if (entered?.frame !== frame) entered = { frame, at: now };
  const isByTab = tab !== null && now - tab.at < TAB_MS && !tab.event?.defaultPrevented;
  if (pressed === frame || isByTab) owner = frame;
  if (owner === frame || now - entered.at < REPORT_MS) looking = setTimeout(look, LOOK_MS);
  else takeBack(frame, page);
}

function takeBack(frame: HTMLIFrameElement, { stop }: KeptFrame): void {
  const now = systemClock.now();
  entered = null;
  thefts = [...thefts.filter(({ at }) => now - at < THEFT_COUNTS_MS), { frame, at: now }];
  frame.blur();
  if (owner instanceof HTMLElement && owner.isConnected) owner.focus({ preventScroll: true });
  if (thefts.length >= MAX_THEFTS) stop();
}
