/**
 * Tells a browser's user that another page has opened: the document's title names the page, and the focus goes to its
 * heading, which screen readers then read out.
 */
import { useGlobalSearchParams, usePathname } from 'expo-router';
import { useEffect, useRef } from 'react';
import { useOpenIdea } from '@/components/navigation/openIdea';
import { useWobbaTabStore } from '@/components/navigation/wobbaTabStore';
import { topLayer } from '@/components/ui/layer/layerFocus';
import { isVisible } from '@/components/ui/layer/neighbourFocus';
import { WINDOW_TITLE } from '@/config/branding';
import { useWobbaStore } from '@/sync/personas/wobbaStore';

/** When to look for the heading, in milliseconds after the navigation: the page may have to load first. */
const LOOKS_MS = [0, 100, 300, 800, 1500];
/** How often to look after that, until the page has a heading of its own. */
const LATE_LOOKS_MS = 3000;
/** By then, a page to which the user returns has given the focus back to the control that led away from it. */
const RETURNED_MS = 800;
/** Messages may contain headings too. */
const HEADINGS = 'main h1:not(article *)';
/** Names a page that has no heading of its own, such as the notice that it doesn't exist. */
const LOWER_HEADINGS = 'main h2:not(article *)';
const FIELDS = 'input, textarea, select, iframe, [contenteditable=true]';

export function PageHeadingSync() {
  const thread = useWobbaStore(({ openThread }) => openThread);
  const tab = useWobbaTabStore((tabs) => tabs.tab);
  const idea = useOpenIdea(({ id }) => id);
  const place = JSON.stringify([usePathname(), useGlobalSearchParams(), thread, tab, idea]);
  const isStart = useRef(true);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a navigation runs it, whatever the address.
  useEffect(() => {
    if (typeof document === 'undefined') return;
    // A document that has just loaded is read out anyway.
    const stop = followHeading(isStart.current);
    isStart.current = false;
    return stop;
  }, [place]);
  return null;
}

const known = new WeakSet<Element>();

function followHeading(isStart: boolean): () => void {
  let focusedBefore = document.activeElement;
  let heading: HTMLElement | undefined;
  let isDone = isStart;
  const nameDocument = () => {
    const name = heading?.textContent.trim();
    document.title = name ? `${name} · ${WINDOW_TITLE}` : WINDOW_TITLE;
  };
  const renaming = new MutationObserver(nameDocument);

  // The sign-in, for example, takes the place of a page without a navigation.
  const leaving = new ResizeObserver(() => {
    if (heading && !isVisible(heading)) startLooking();
  });

  const look = (time: number) => {
    const shown = findVisible(HEADINGS) ?? (time < RETURNED_MS ? undefined : findVisible(LOWER_HEADINGS));
    if (shown !== heading) {
      // The first one may have belonged to the page before, which was still on screen.
      if (heading) isDone = isStart;
      heading = shown;
      renaming.disconnect();
      leaving.disconnect();
      if (heading) renaming.observe(heading, { childList: true, characterData: true, subtree: true });
      if (heading) leaving.observe(heading);
    }
    nameDocument();
    if (!heading || (known.has(heading) && time < RETURNED_MS)) return;
    known.add(heading);
    if (!isDone && isFocusFree(focusedBefore)) focusHeading(heading);
    isDone = true;
  };
  let timers: ReturnType<typeof setTimeout>[] = [];
  let looking: ReturnType<typeof setInterval> | undefined;
  const stopLooking = () => {
    timers.forEach(clearTimeout);
    clearInterval(looking);
  };
  const startLooking = () => {
    stopLooking();
    timers = LOOKS_MS.map((time) => setTimeout(look, time, time));
    looking = setInterval(() => {
      look(LATE_LOOKS_MS);
      if (heading?.matches(HEADINGS)) clearInterval(looking);
    }, LATE_LOOKS_MS);
  };
  startLooking();
  return () => {
    renaming.disconnect();
    leaving.disconnect();
    stopLooking();
    // React keeps this function for a while, and an element keeps its whole page in memory.
    heading = undefined;
    focusedBefore = null;
  };
}

/** Whether nobody would miss the focus: neither the page has put it somewhere, nor the user since the navigation. */
function isFocusFree(focusedBefore: Element | null): boolean {
  const { activeElement } = document;
  if (topLayer()) return false;
  if (!activeElement || activeElement === document.body) return true;
  // The page that led here lies beneath this one. Its pressed button keeps the focus until the next frame.
  if (!isVisible(activeElement)) return true;
  return activeElement === focusedBefore && !activeElement.matches(FIELDS) && !activeElement.closest('main');
}

function focusHeading(heading: HTMLElement): void {
  heading.tabIndex = -1;
  // It can't be pressed, so a ring around it would say nothing.
  heading.style.outline = 'none';
  heading.addEventListener('keydown', scrollBeside);
  heading.focus({ preventScroll: true });
}

const SCROLL_KEYS = new Set([' ', 'PageDown', 'PageUp', 'ArrowDown', 'ArrowUp', 'Home', 'End']);

/**
 * Browsers scroll what is around the focus. If the heading stands beside the scrolling part of its page, that part takes
 * the focus before the browser scrolls.
 */
function scrollBeside({ key, currentTarget }: KeyboardEvent): void {
  const part = SCROLL_KEYS.has(key) && currentTarget instanceof HTMLElement && scrollerBeside(currentTarget);
  if (!part) return;
  part.style.outline = 'none';
  part.addEventListener('blur', () => part.style.removeProperty('outline'), { once: true });
  part.focus({ preventScroll: true });
  if (document.activeElement === part) return;
  // Browsers don't let every scrolling element take the focus by itself.
  part.tabIndex = -1;
  part.focus({ preventScroll: true });
}

/** The largest scrolling element of the nearest part of the page that has one, unless the heading is inside it. */
function scrollerBeside(heading: HTMLElement): HTMLElement | undefined {
  // Outside of `main`, the sidebar scrolls.
  for (
    let around = heading.parentElement;
    around?.closest('main') && !scrolls(around);
    around = around.parentElement
  ) {
    const [largest] = [...around.querySelectorAll<HTMLElement>('*')]
      .filter(scrolls)
      .sort((a, b) => b.clientHeight * b.clientWidth - a.clientHeight * a.clientWidth);
    if (largest) return largest;
  }
  return undefined;
}

function scrolls(element: HTMLElement): boolean {
  return (
    element.scrollHeight > element.clientHeight && /auto|scroll/.test(getComputedStyle(element).overflowY)
  );
}

function findVisible(selector: string): HTMLElement | undefined {
  return [...document.querySelectorAll<HTMLElement>(selector)].find(isVisible);
}
