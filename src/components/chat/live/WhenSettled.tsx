/**
 * The change from an answer that streams to the message that it becomes. Drawing a long message anew takes too long for
 * one task: React does it in the background, and until then the streamed text stays where it is.
 */
import { type ReactNode, useDeferredValue, useEffect, useState } from 'react';
import { getSessionLiveStream } from '@/sync/store/storage';
import type { LiveStreamState } from '@/sync/transcript/live/liveStream';

/** The conversations in which a streamed text is to be seen. */
const streaming = new Set<string>();

/** The stream to draw: one that has just ended stays until its message is there. */
export function useStreamUntilSettled(
  sessionId: string,
  current: LiveStreamState | null,
): LiveStreamState | null {
  const drawn = useDeferredValue(current);
  const shown = !current?.text && drawn?.text ? drawn : current;
  const hasText = !!shown?.text;
  useEffect(() => {
    if (!hasText) return;
    streaming.add(sessionId);
    return () => void streaming.delete(sessionId);
  }, [sessionId, hasText]);
  return shown;
}

/** A message that takes the place of a streamed text appears in the moment in which that text goes. */
export function WhenSettled({ sessionId, children }: { sessionId: string; children: ReactNode }) {
  const [replacesStream] = useState(() => streaming.has(sessionId) && !getSessionLiveStream(sessionId)?.text);
  return useDeferredValue(true, !replacesStream) && children;
}
