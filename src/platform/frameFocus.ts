/**
 * Keeps the keyboard where the user has put it. The scripts of a framed page can take the focus at any time, also behind a
 * dialog or in a hidden conversation, and the page would get what is typed elsewhere. So the focus only stays in a frame after
 * a press in it, after the Tab key, when a screen reader moved there, or when the app put it there. For secrets, which must not
 * lose a single letter, see `secretTyping`.
 */
import type { RefObject } from 'react';
import { systemClock } from '@/utils/clock';
import { KEYS_ARE_ELSEWHERE, KEYS_ARE_YOURS } from './ownFocus';

type KeptFrame = {
  frame: RefObject<HTMLIFrameElement | null>;
  /** Removes the page. */
  stop: () => void;
};

/** How long a page may take to report how it got the focus. A page that has removed its first script never does. */
const REPORT_MS = 150;
/** Another frame can take the focus from a frame, or while the user is in another window, without any event here. */
const LOOK_MS = 500;
/** How long after the Tab key the focus may move. */
const TAB_MS = 300;
/** All pages share the limit, since an answer can contain many. */
const MAX_THEFTS = 3;
const THEFT_COUNTS_MS = 60_000;

const kept = new Set<KeptFrame>();
let thefts: readonly number[] = [];
/** The element that has the focus by right. */
let owner: Element | null = null;
/** The frame that has lost the focus again, unless the user has done something here since. */
let accused: Element | null = null;
/** The last key, if it was Tab and has moved the focus nowhere yet. */
let tab: { at: number; event?: KeyboardEvent } | null = null;
/** When the user last pressed anything outside of the pages. */
let usedAt = Number.NEGATIVE_INFINITY;
let suspect: Element | null = null;
let looking: ReturnType<typeof setTimeout> | undefined;

/** For a page with the scripts of `ownFocus`. Returns the function that ends this. */
export function keepFocusOutOf(frame: KeptFrame['frame'], stop: () => void): () => void {
  listen();
  const page = { frame, stop };
  kept.add(page);
  return () => kept.delete(page);
}

/** Takes a word that `ownFocus` reports from a page. Returns true if the user is at work there. */
export function noteFocusWord(frame: HTMLIFrameElement, word: string): boolean {
  const hasFocus = document.activeElement === frame;
  // A busy page reports a press late, with its age. It counts no more once the user has gone on elsewhere.
  const [event, age] = word.split(' ');
  const isOutdated = age !== undefined && systemClock.now() - Number(age) < usedAt;
  switch (isOutdated ? 'took' : event) {
    case 'press':
      if (hasFocus) grant(frame);
      else if (accused === frame) returnFocus(frame);
      return true;
    case 'took':
      if (hasFocus) judge(frame, true);
      return false;
    case 'tab':
    case 'key':
      // Otherwise the key was meant for another view, from which the page had taken the focus.
      if (owner !== frame) return false;
      tab = event === 'tab' ? { at: systemClock.now() } : null;
      return true;
    default:
      return false;
  }
}

let isListening = false;
function listen(): void {
  if (isListening) return;
  isListening = true;
  owner = document.activeElement;
  const { focus } = HTMLElement.prototype;
  // A dialog that closes returns the focus in this way.
  HTMLIFrameElement.prototype.focus = function (options) {
    setOwner(this);
    focus.call(this, options);
  };
  const noteInput = (event: Event) => {
    accused = null;
    usedAt = systemClock.now();
    tab = event instanceof KeyboardEvent && event.key === 'Tab' ? { at: systemClock.now(), event } : null;
  };
  window.addEventListener('pointerdown', noteInput, true);
  window.addEventListener('keydown', noteInput, true);
  window.addEventListener(
    'focusin',
    ({ target }) => {
      if (!(target instanceof Element) || target instanceof HTMLIFrameElement) return;
      setOwner(target);
      tab = null;
    },
    true,
  );
  window.addEventListener('blur', () => {
    // During this event, the focus can't be moved.
    lookIn(0);
  });
}

function lookIn(delayMs: number): void {
  clearTimeout(looking);
  looking = setTimeout(look, delayMs);
}

function look(): void {
  const frame = document.activeElement;
  if (frame instanceof HTMLIFrameElement) judge(frame, suspect === frame);
  else if (!document.hasFocus()) lookIn(LOOK_MS);
}

function judge(frame: HTMLIFrameElement, hadTime: boolean): void {
  const page = [...kept].find((other) => other.frame.current === frame);
  if (!page) return;
  const isByTab = tab !== null && systemClock.now() - tab.at < TAB_MS && !tab.event?.defaultPrevented;
  if (owner === frame || isByTab) {
    grant(frame);
    lookIn(LOOK_MS);
  } else if (hadTime) {
    takeBack(frame, page);
  } else {
    suspect = frame;
    lookIn(REPORT_MS);
  }
}

function grant(frame: HTMLIFrameElement): void {
  setOwner(frame);
  suspect = null;
  tab = null;
  // Also after a press: an earlier message, that the user has left, may only arrive now.
  frame.contentWindow?.postMessage(KEYS_ARE_YOURS, '*');
}

/** A page can keep its first script from noticing that the focus moves away. */
function setOwner(next: Element): void {
  if (owner !== next && owner instanceof HTMLIFrameElement) {
    owner.contentWindow?.postMessage(KEYS_ARE_ELSEWHERE, '*');
  }
  owner = next;
}

function takeBack(frame: HTMLIFrameElement, { stop }: KeptFrame): void {
  suspect = null;
  accused = frame;
  thefts = [...thefts.filter((at) => systemClock.now() - at < THEFT_COUNTS_MS), systemClock.now()];
  frame.blur();
  if (owner instanceof HTMLElement && owner.isConnected) owner.focus({ preventScroll: true });
  if (thefts.length >= MAX_THEFTS) stop();
}

/** A busy page reports a press when its frame has lost the focus already. */
function returnFocus(frame: HTMLIFrameElement): void {
  thefts = thefts.slice(0, -1);
  frame.focus();
}
