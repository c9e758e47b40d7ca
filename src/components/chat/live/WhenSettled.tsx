/**
 * The change from a streaming answer to its finished message. Rendering a long message takes too long for one task:
 * React does it in the background, and until then the streamed text stays where it is. Both change in one commit, since
 * they depend on one deferred value.
 */
import { createContext, type ReactNode, use, useDeferredValue, useEffect, useState } from 'react';
import { useScreenCovered } from '@/hooks/useScreenActive';
import { storage, useStorage } from '@/sync/store/storage';
import { useSessionLiveStream } from '@/sync/store/transcriptHooks';
import type { LiveStreamState } from '@/sync/transcript/live/liveStream';

/** The generation of the live stream that the list shows. It is behind while a finished message renders. */
export const ShownGeneration = createContext(0);

/** The conversations that show a streamed text. */
const streaming = new Set<string>();

type SettlingStreamProps = {
  sessionId: string;
  /** Called when a message has replaced the streamed text. Keeps its identity. */
  onSettled: () => void;
  children: ReactNode;
};

/** Surrounds the rows of a conversation. */
export function SettlingStream({ sessionId, onSettled, children }: SettlingStreamProps) {
  const shown = useDeferredValue(useGeneration(sessionId));
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs for each generation
  useEffect(onSettled, [onSettled, shown]);
  return <ShownGeneration value={shown}>{children}</ShownGeneration>;
}

/** Returns the stream to show: one that has just ended stays until its message has rendered. */
export function useStreamUntilSettled(sessionId: string): LiveStreamState | null {
  const isSettling = useGeneration(sessionId) !== use(ShownGeneration);
  // The next stream waits, as behind another screen: each of its pieces would start the message's rendering anew.
  const current = useSessionLiveStream(sessionId, useScreenCovered() || isSettling);
  const [lastOf] = useState(rememberLast);
  const last = lastOf(current, isSettling);
  const shown = last?.text ? last : current;

  const showsText = !!shown?.text;
  useEffect(() => {
    if (!showsText) return;
    streaming.add(sessionId);
    return () => void streaming.delete(sessionId);
  }, [sessionId, showsText]);
  return shown;
}

function useGeneration(sessionId: string): number {
  return useStorage((state) => state.liveStreamGeneration.get(sessionId) ?? 0);
}

/** Returns the stream of the shown generation. */
function rememberLast() {
  let last: LiveStreamState | null = null;
  return (stream: LiveStreamState | null, isSettling: boolean) => {
    if (!isSettling) last = stream;
    return last;
  };
}

/**
 * A message that replaces a streamed text appears at the moment at which that text disappears, and so do the rows that come
 * with it: before that, what follows the answer would stand above it.
 */
export function WhenSettled({ sessionId, children }: { sessionId: string; children: ReactNode }) {
  const shown = use(ShownGeneration);
  const [replaced] = useState(() => {
    const isReplacing =
      streaming.has(sessionId) && storage.getState().getLiveStreamGeneration(sessionId) !== shown;
    return isReplacing ? shown : null;
  });
  return shown !== replaced && children;
}
