/** The offset and the heights of a phone's list, which it reports in separate events. */
import { type TailMetrics, tailDistancePx } from './tailMetrics';

/**
 * A height is null until it has been reported.
 */
export type ScrollMetrics = { offsetY: number; contentHeight: number | null; viewportHeight: number | null };

export type CompleteMetrics = { offsetY: number; contentHeight: number; viewportHeight: number };

export function emptyScrollMetrics(): ScrollMetrics {
  return { offsetY: 0, contentHeight: null, viewportHeight: null };
}

/**
 * A scroll event carries all three values, so nothing of the earlier state is kept; the two
 * functions below replace one height and keep the rest.
 */
export function observeScroll({ offsetY, contentHeight, viewportHeight }: CompleteMetrics): ScrollMetrics {
  return { offsetY, contentHeight, viewportHeight };
}

export function observeContent(metrics: ScrollMetrics, contentHeight: number): ScrollMetrics {
  return { ...metrics, contentHeight };
}

export function observeViewport(metrics: ScrollMetrics, viewportHeight: number): ScrollMetrics {
  return { ...metrics, viewportHeight };
}

export function completeMetrics({
  offsetY,
  contentHeight,
  viewportHeight,
}: ScrollMetrics): CompleteMetrics | null {
  // A view without height can't tell where the end is, while a content height of 0 is accepted as
  // an empty list.
  if (contentHeight === null || viewportHeight === null || viewportHeight <= 0) return null;
  return { offsetY, contentHeight, viewportHeight };
}

/** The offset that shows the end. */
export function tailOffsetY({ contentHeight, viewportHeight }: CompleteMetrics): number {
  // Content of 300 in a view of 800 gives 0, not -500.
  return Math.max(0, contentHeight - viewportHeight);
}

/**
 * Takes on the names of a DOM element's scroll properties, so that the distance to the end comes
 * from `tailDistancePx`.
 */
export function toTailMetrics({ offsetY, contentHeight, viewportHeight }: CompleteMetrics): TailMetrics {
  return { scrollTop: offsetY, scrollHeight: contentHeight, clientHeight: viewportHeight };
}

export function nativeTailDistancePx(metrics: CompleteMetrics): number {
  return tailDistancePx(toTailMetrics(metrics));
}
