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
  const [lastWithText] = useState(rememberText);
  const last = lastWithText(current);
  const hasEnded = !current?.text;
  const isReplaced = useDeferredValue(hasEnded);
  const shown = hasEnded && !isReplaced ? last : current;

  const showsText = !!shown?.text;
  useEffect(() => {
    if (!showsText) return;
    streaming.add(sessionId);
    return () => void streaming.delete(sessionId);
  }, [sessionId, showsText]);
  return shown;
}

function rememberText() {
  let last: LiveStreamState | null = null;
  return (stream: LiveStreamState | null) => {
    if (stream?.text) last = stream;
    return last;
  };
}

/** A message that takes the place of a streamed text appears in the moment in which that text goes. */
export function WhenSettled({ sessionId, children }: { sessionId: string; children: ReactNode }) {
  const [replacesStream] = useState(() => streaming.has(sessionId) && !getSessionLiveStream(sessionId)?.text);
  return useDeferredValue(true, !replacesStream) && children;
}
