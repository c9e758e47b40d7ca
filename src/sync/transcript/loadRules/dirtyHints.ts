/** Reads the hint of a host daemon that something about a session has changed. */
import { isJsonObject } from '@/utils/json';

export type SessionDirtyHint = {
  /** The transcript's new revision; null when the hint is about something else. */
  transcriptRev: number | null;
  refreshPresence: boolean;
};

export function classifySessionDirtyHint(payload: unknown): SessionDirtyHint {
  const { rev, presence } = isJsonObject(payload) ? payload : {};
  const isRevision = typeof rev === 'number' && Number.isFinite(rev) && rev > 0;
  return { transcriptRev: isRevision ? rev : null, refreshPresence: presence === true };
}
