import { useEffect, useRef } from 'react';

/** Sending while the user dictates first ends the dictation, so that its last words go along. */
export function useDictationSend(
  isDictating: boolean,
  stopForSend: () => Promise<boolean>,
  send: () => void,
): () => void {
  const isWaiting = useRef(false);
  // The draft that is sent is the one with the last words.
  const latestSend = useRef(send);
  useEffect(() => {
    latestSend.current = send;
  });

  const stopAndSend = async () => {
    if (isWaiting.current) return;
    isWaiting.current = true;
    const hasEnded = await stopForSend().catch(() => false);
    isWaiting.current = false;
    if (hasEnded) latestSend.current();
  };
  return () => {
    if (isDictating) void stopAndSend();
    else send();
  };
}
