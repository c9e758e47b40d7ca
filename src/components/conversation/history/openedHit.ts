/**
 * The hit through which the user left the search page. Going back opens the page anew, and the focus belongs on that hit:
 * in the search field it would open a phone's keyboard over the results.
 */
import type { View } from 'react-native';
import { viewElement } from '@/platform/viewElement';

/** A fork has messages with the same ids. */
type OpenedHit = { query: string; sessionId: string; messageId: string };

let opened: OpenedHit | null = null;

export function noteOpenedHit(query: string, sessionId: string, messageId: string | undefined): void {
  opened = messageId ? { query, sessionId, messageId } : null;
}

/** Null unless the page opens with the query that had found it. */
export function openedHitOf(query: string): OpenedHit | null {
  return opened?.query === query ? opened : null;
}

/** Once it has the focus, or the user is elsewhere on the page, the hit is like any other. */
export function forgetOpenedHit(): void {
  opened = null;
}

export function focusOpenedHit(hit: View | null): void {
  if (!hit || !opened) return;
  forgetOpenedHit();
  // The list has its place after this frame.
  requestAnimationFrame(() => viewElement(hit)?.focus());
}
