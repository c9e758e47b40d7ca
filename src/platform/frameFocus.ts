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
/** How long a busy page may take to report the press in it. What leaves a password's field could be the password. */
const REPORTS_MS = 1000;
const REPORTS_BY_PASSWORD_MS = 100;

type FramedPage = { frame: RefObject<HTMLIFrameElement | null>; stop: () => void };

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
  // Usually the page's first script has reported its focus long before. A page can open its document again without it.
  window.addEventListener('blur', () =>
    setTimeout(
      () => judge(document.activeElement),
      held?.matches('[type=password]') ? REPORTS_BY_PASSWORD_MS : REPORTS_MS,
    ),
  );
}

/** Takes what the first script of a framed page reports. */
export function noteFrameWord(frame: Element, word: PageWord): void {
  if (word === 'press') enter(frame);
  else if (word === 'tab') enter(null);
  else if (word === 'focus') judge(frame);
}

function judge(focused: Element | null): void {
  const page = [...pages].find(({ frame }) => frame.current === focused);
  // Between two frames, the document learns of the change only after they do.
  const isInFrames = document.activeElement instanceof HTMLIFrameElement;
  if (!page || !isInFrames || focused === held) return;
  const isRecent = entry !== null && systemClock.now() - entry.at < FOLLOWS_MS;
  const isLed = isRecent && (entry?.into ?? focused) === focused;
  if (isLed || !held?.isConnected) {
    held = focused;
    return;
  }
  const rightful = held;
  // The page could take the focus again before a usual render.
  flushSync(page.stop);
  if (rightful instanceof HTMLElement) rightful.focus({ preventScroll: true });
}

/** Returns the function that ends this. */
export function keepFocusOutOf(page: FramedPage): () => void {
  pages.add(page);
  return () => pages.delete(page);
}
