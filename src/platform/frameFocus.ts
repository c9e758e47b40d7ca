/**
 * Keeps the keyboard where the user has put it. The scripts of a framed page can take the focus at any time, and would get
 * what is typed elsewhere. A page keeps it only if the user has pressed there, or came there with the Tab key; any other is
 * removed. A letter may reach it before.
 */
import type { RefObject } from 'react';
import { flushSync } from 'react-dom';
import { systemClock } from '@/utils/clock';
import type { PageWord } from './pageScript';

/** How soon the focus follows a press or the Tab key. */
const FOLLOWS_MS = 2000;
/** How long the focus stays in a page that doesn't report how it got it. */
const REPORTS_MS = 100;

type FramedPage = {
  frame: RefObject<HTMLIFrameElement | null>;
  stop: () => void;
  /** Whether it has lost the focus once because it reported nothing. */
  isWarned?: boolean;
};

const pages = new Set<FramedPage>();
/** Where the user has put the focus: a control of the app, or a frame. */
let held: Element | null = null;
/** The last press in a frame, or Tab key, which can lead into any. */
let entry: { into: Element | null; at: number } | null = null;

function enter(into: Element | null): void {
  entry = { into, at: systemClock.now() };
}

// Not on phones.
if (typeof document !== 'undefined') {
  // This module loads with the first framed page, when the user may be writing already.
  if (document.activeElement !== document.body) held = document.activeElement;
  const noteKey = ({ key }: KeyboardEvent) => {
    entry = null;
    if (key === 'Tab') enter(null);
  };
  document.addEventListener('keydown', noteKey, true);
  document.addEventListener('focusin', ({ target }) => {
    held = target instanceof Element ? target : null;
    entry = null;
  });
  window.addEventListener('blur', judgeSoon);
}

/** Takes what the first script of a framed page reports. */
export function noteFrameWord(frame: Element, word: PageWord): void {
  if (word === 'press') enter(frame);
  else if (word === 'tab') enter(null);
  else if (word === 'focus') judge(frame, true);
  else if (word === 'blur') judgeSoon();
}

/** Usually a page has reported its focus by then. It can open its document again without its first script. */
function judgeSoon(): void {
  setTimeout(() => judge(document.activeElement, false), REPORTS_MS);
}

function judge(focused: Element | null, hasReported: boolean): void {
  const page = [...pages].find(({ frame }) => frame.current === focused);
  // Between two frames, the document learns of the change only after they do.
  const isInFrames = document.activeElement instanceof HTMLIFrameElement;
  if (!page || !isInFrames || focused === held) return;
  const isRecent = entry !== null && systemClock.now() - entry.at < FOLLOWS_MS;
  const isLed = isRecent && (entry?.into ?? focused) === focused;
  if (isLed || !held?.isConnected) {
    held = focused;
    page.isWarned = false;
    return;
  }
  const rightful = held;
  // A busy page reports a press late, and only gets the focus back with it.
  if (hasReported || page.isWarned) {
    // The page could take the focus again before a usual render.
    flushSync(page.stop);
  }
  page.isWarned = true;
  if (rightful instanceof HTMLElement) rightful.focus({ preventScroll: true });
}

/** Returns the function that ends this. */
export function keepFocusOutOf(page: FramedPage): () => void {
  pages.add(page);
  return () => pages.delete(page);
}
