/**
 * The change from a streaming answer to its finished message. Rendering a long message takes too long for one task:
 * React does it in the background, and until then the streamed text stays where it is.
 */
import { type ReactNode, useDeferredValue, useEffect, useState } from 'react';
import { getSessionLiveStream } from '@/sync/store/storage';
import type { LiveStreamState } from '@/sync/transcript/live/liveStream';

/** The conversations that show a streamed text. */
const streaming = new Set<string>();

/** Returns the stream to show: one that has just ended stays until its message has rendered. */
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

/** A message that replaces a streamed text appears at the moment at which that text disappears. */
export function WhenSettled({ sessionId, children }: { sessionId: string; children: ReactNode }) {
  const [replacesStream] = useState(() => streaming.has(sessionId) && !getSessionLiveStream(sessionId)?.text);
  return useDeferredValue(true, !replacesStream) && children;
}
