import { useState } from 'react';
import { sessionCompact } from '@/sync/ops/sessionLifecycle';
import { runManualCompact } from './runManualCompact';

/** Conversations whose context is being compacted. They outlive the page, so that nobody starts a second time. */
const compacting = new Set<string>();

/** What compacts the conversation's context, and the latest word on how that went. */
export function useManualCompact(sessionId: string | undefined): {
  message: string | null;
  compact: (() => void) | undefined;
} {
  const [latest, setLatest] = useState<{ sessionId: string; message: string } | null>(null);
  return {
    message: latest && latest.sessionId === sessionId ? latest.message : null,
    compact: sessionId
      ? () => {
          if (compacting.has(sessionId)) return;
          void runManualCompact(
            () => sessionCompact(sessionId),
            (message) => setLatest({ sessionId, message }),
            (busy) => (busy ? compacting.add(sessionId) : compacting.delete(sessionId)),
          );
        }
      : undefined,
  };
}
