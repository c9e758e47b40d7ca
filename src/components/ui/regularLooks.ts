/**
 * Looks ten times a second at places on the screen. One timer serves all of them. While nothing on the page moves they
 * needn't be measured.
 */
import { afterFrame } from '@/utils/afterFrame';
import { visibleInterval } from '@/utils/visibleInterval';

/** `isStill`: everything is where it was at the last look. */
type Look = (isStill: boolean) => void;

const LOOK_EVERY_MS = 100;
/** After a sign the page may go on moving for this many looks, longer than any transition. */
const MOVES_FOR_LOOKS = 5;
/** Every so many looks measure in any case, should something have moved without a sign. */
const MEASURED_EACH = 10;
/** Beside changes of the document, these tell that something may move. */
const SIGNS = [
  'scroll',
  'load',
  'input',
  'focusin',
  'pointerover',
  'transitionrun',
  'transitionend',
  'animationstart',
  'animationend',
];

const looks = new Set<Look>();
let stop: (() => void) | null = null;
let looksSinceSign = 0;

function noteSign(): void {
  looksSinceSign = 0;
}

/** Returns the function that ends it. */
export function lookRegularly(look: Look): () => void {
  looks.add(look);
  noteSign();
  stop ??= start();
  return () => {
    looks.delete(look);
    if (looks.size > 0) return;
    stop?.();
    stop = null;
  };
}

function start(): () => void {
  const isBrowser = typeof document !== 'undefined';
  const stopLooking = visibleInterval(() => {
    looksSinceSign += 1;
    const isStill = isBrowser && looksSinceSign > MOVES_FOR_LOOKS && looksSinceSign % MEASURED_EACH !== 0;
    if (isStill) lookAtAll(true);
    else afterFrame(() => lookAtAll(false));
  }, LOOK_EVERY_MS);
  if (!isBrowser) return stopLooking;
  const listening = new AbortController();
  const listen = { capture: true, passive: true, signal: listening.signal };
  for (const type of SIGNS) document.addEventListener(type, noteSign, listen);
  window.addEventListener('resize', noteSign, listen);
  const changes = new MutationObserver(noteSign);
  changes.observe(document, { subtree: true, childList: true, attributes: true, characterData: true });
  return () => {
    stopLooking();
    listening.abort();
    changes.disconnect();
  };
}

function lookAtAll(isStill: boolean): void {
  for (const look of looks) look(isStill);
}
