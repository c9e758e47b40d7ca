/**
 * Scroll anchoring for a browser that lacks it (WebKit): when something above the reader changes height, the list
 * scrolls by as much. This happens when the window gets narrower, and when a picture gets its height late.
 */
import { PREPEND_SHIFT_MIN_PX } from './prependAnchors';

export type ScrollAnchor = {
  /** Scrolls by as much as the content has moved since the last `note`, and notes the place again. */
  restore(): void;
  /** Notes the current place, for a caller that has handled a change itself. */
  note(): void;
  stop(): void;
};

/** `top` is measured within the content, so that scrolling does not change it. */
type Anchor = { element: HTMLElement; top: number };

/** Returns null where the browser does this by itself. */
export function startScrollAnchor(list: HTMLElement, isFollowing: () => boolean): ScrollAnchor | null {
  if (CSS.supports('overflow-anchor', 'auto')) return null;
  /** The first visible row, its first visible part, and so on inwards. The innermost one that still exists counts. */
  let anchors: Anchor[] = [];
  let notedOffset = 0;

  const note = () => {
    anchors = isFollowing() ? [] : anchorsIn(list.querySelectorAll('[data-anchor-key]'), list);
    notedOffset = list.scrollTop;
  };

  const restore = () => {
    // A screen beneath another one has no height.
    if (list.clientHeight === 0) return;
    const anchor = isFollowing() ? undefined : anchors.findLast(({ element }) => element.offsetParent);
    const shift = anchor ? topWithin(list, anchor.element) - anchor.top : 0;
    if (Math.abs(shift) >= PREPEND_SHIFT_MIN_PX) {
      // Content that shrank may have reduced the offset already, down to the new end.
      const isAtEnd = list.scrollHeight - list.clientHeight - list.scrollTop < 1;
      list.scrollTop = (isAtEnd ? Math.max(notedOffset, list.scrollTop) : list.scrollTop) + shift;
    }
    note();
  };

  const sizes = new ResizeObserver(restore);
  if (list.firstElementChild) sizes.observe(list.firstElementChild);
  // Not just `note`: within a frame the scroll event comes before the size observer, and would hide a shift from it.
  list.addEventListener('scroll', restore, { passive: true });
  const stop = () => {
    sizes.disconnect();
    list.removeEventListener('scroll', restore);
  };
  return { restore, note, stop };
}

/** An element that begins above the view is searched in turn: one reply can be many screens tall. */
function anchorsIn(candidates: Iterable<Element>, list: HTMLElement): Anchor[] {
  for (const element of candidates) {
    if (!(element instanceof HTMLElement) || element.offsetHeight === 0) continue;
    const top = topWithin(list, element);
    if (top + element.offsetHeight <= list.scrollTop) continue;
    return [{ element, top }, ...(top < list.scrollTop ? anchorsIn(element.children, list) : [])];
  }
  return [];
}

/** Computed from the layout, since a bounding rectangle would include the transform of a running animation. */
function topWithin(list: HTMLElement, element: Element | null): number {
  if (element === list || !(element instanceof HTMLElement)) return 0;
  return element.offsetTop + topWithin(list, element.offsetParent);
}
