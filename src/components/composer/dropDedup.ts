/** Recognises a drop of files that the desktop host reports more than once. */
import { elapsedSince } from '@/utils/clock';

export type DropDedupState = { signature: string; at: number };

export const DROP_DEDUP_WINDOW_MS = 350;

/** Remembers the drop in `state`, where a negative time matches nothing. */
export function isDuplicateDropPaths(
  state: DropDedupState,
  paths: readonly string[],
  now = Date.now(),
  window = DROP_DEDUP_WINDOW_MS,
): boolean {
  if (paths.length === 0) return false;
  const signature = paths.join('\0');
  if (state.signature === signature && state.at >= 0 && elapsedSince(state.at, now) < window) return true;
  Object.assign(state, { signature, at: now });
  return false;
}
