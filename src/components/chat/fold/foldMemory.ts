/**
 * What the user folded or unfolded, and how tall it was, for as long as the app runs. A row that comes back into
 * the list starts in its final state, and so does not jump.
 */
import { FOLD_OVERRIDE_LIMIT } from '@/sync/transcript/transcriptLimits';
import { createListeners } from '@/utils/listeners';
import { RecentMap } from '@/utils/RecentMap';

type FoldKey = string | undefined;

const choices = new RecentMap<string, boolean>(FOLD_OVERRIDE_LIMIT);
const heights = new RecentMap<string, number>(FOLD_OVERRIDE_LIMIT);
const subscribers = createListeners('fold choice');

export function userTextFoldKey(messageId: string): string {
  return `user-text:${messageId}`;
}

export function thinkingFoldKey(messageId: string): string {
  return `thinking:${messageId}`;
}

/** True if the user folded the content, false if they unfolded it. */
export function getFoldChoice(key: FoldKey): boolean | undefined {
  return key ? choices.peek(key) : undefined;
}

export function rememberFoldChoice(key: FoldKey, collapsed: boolean): void {
  if (!key) return;
  choices.set(key, collapsed);
  subscribers.emit();
}

export function subscribeFoldChoices(subscriber: () => void): () => void {
  return subscribers.subscribe(subscriber);
}

export function getMeasuredHeight(key: FoldKey): number | undefined {
  return key ? heights.peek(key) : undefined;
}

/** Keeps the greatest height. */
export function rememberMeasuredHeight(key: FoldKey, height: number): void {
  if (!key || !Number.isFinite(height) || height <= 0) return;
  heights.set(key, Math.max(height, heights.peek(key) ?? 0));
}
