/** Decides when the button that leads back to a conversation's end shows, and what it does. */

/** The distance from the bottom. */
export const JUMP_TO_LATEST_THRESHOLD_PX = 300;

type WindowEnd = { hasNewerMessages: boolean; isLoadingOlder: boolean };

export function shouldShowJumpToLatest(distance: number, threshold = JUMP_TO_LATEST_THRESHOLD_PX): boolean {
  return distance > threshold;
}

export function jumpToLatestVisibilityTransition(
  distance: number,
  shown: boolean,
  threshold?: number,
): { next: boolean; changed: boolean } {
  const next = shouldShowJumpToLatest(distance, threshold);
  return { next, changed: next !== shown };
}

/** True if the window does not reach the newest message, or an older page is about to move it. */
export function scrollToBottomNeedsFetch({ hasNewerMessages, isLoadingOlder }: WindowEnd): boolean {
  return hasNewerMessages || isLoadingOlder;
}

export function jumpToLatestAction(end: WindowEnd): { kind: 'fetch' | 'scroll'; hideAffordance: true } {
  return { kind: scrollToBottomNeedsFetch(end) ? 'fetch' : 'scroll', hideAffordance: true };
}
