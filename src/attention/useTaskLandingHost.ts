/** Lets a conversation's page claim the card of a tapped notification, to show it in its detail panel. */
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import {
  claimForHost,
  onTaskLandingEvent,
  registerTaskLandingHost,
  useTaskLandingStore,
} from './taskLanding';

export type TaskLandingHost = {
  /** The landing that the page has claimed and not released. */
  landing: { id: number; cardId: string } | null;
  /** The user has moved on: the page no longer follows the landing, which ends by itself. */
  release(): void;
};

export function useTaskLandingHost(
  sessionId: string,
  enabled: boolean,
  onClaim: () => void,
  onFallback: () => void,
): TaskLandingHost {
  const [landing, setLanding] = useState<TaskLandingHost['landing']>(null);
  /** Outlives the release, so that a newer landing still supersedes it. */
  const claimedId = useRef<number | null>(null);
  const shownId = useRef<number | null>(null);
  const queue = useTaskLandingStore((state) => state.queue);

  useEffect(() => {
    if (enabled) return registerTaskLandingHost(sessionId);
  }, [enabled, sessionId]);

  const claim = useEffectEvent(() => {
    const request = claimForHost([sessionId], claimedId.current);
    if (!request) return;
    claimedId.current = request.id;
    shownId.current = request.id;
    setLanding({ id: request.id, cardId: request.cardId });
    onClaim();
  });
  useEffect(() => {
    if (enabled && sessionId && queue.length > 0) claim();
  }, [enabled, sessionId, queue]);

  const fallBack = useEffectEvent((id: number) => {
    if (id === claimedId.current) claimedId.current = null;
    if (id !== shownId.current) return;
    shownId.current = null;
    setLanding(null);
    onFallback();
  });
  useEffect(
    () =>
      onTaskLandingEvent(({ kind, id }) => {
        if (kind === 'fallback') fallBack(id);
      }),
    [],
  );

  const release = () => {
    shownId.current = null;
    setLanding(null);
  };
  return { landing, release };
}

export function useReleaseWhenClosed(open: boolean, release: () => void): void {
  const wasOpen = useRef(open);
  const letGo = useEffectEvent(release);
  useEffect(() => {
    if (wasOpen.current && !open) letGo();
    wasOpen.current = open;
  }, [open]);
}
