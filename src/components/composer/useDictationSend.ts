import { useEffect, useRef } from 'react';

/** Sending during a dictation first ends it, so that its last words are included. */
export function useDictationSend(
  isDictating: boolean,
  stopForSend: () => Promise<boolean>,
  send: () => void,
): () => void {
  const isWaiting = useRef(false);
  // A ref, since only the latest `send` has the draft with the last words.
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
