/** Announces the requests of agents, one notice after another. */
import { useEffect, useRef } from 'react';
import { useOverlayActive } from '@/components/ui/sheet/overlayStore';
import { useCurrentToast } from '@/components/ui/toast/toastPresenter';
import { useActiveCallValue } from '@/live/useActiveCall';

/** While the app starts, the conversation that will show a request may be a moment behind. */
const ANNOUNCE_AFTER_MS = 400;

/**
 * Shows one notice at a time, since each takes the place of the one before, which would go unseen. Dialogs, sheets and
 * the phone's drawer come first: a notice would cover their buttons, and lead to a page beneath them. One that they
 * interrupt is shown again.
 */
export function useNotices<Notice>({
  next,
  isOpen,
  setAnnounced,
  show,
}: {
  /** Returns a notice that has not been announced yet. */
  next: () => Notice | undefined;
  /** Whether what it tells of still waits for the user. */
  isOpen: (notice: Notice) => boolean;
  setAnnounced: (notice: Notice, isAnnounced: boolean) => void;
  /** Returns the function that dismisses the notice, and tells whether it still showed. */
  show: (notice: Notice) => () => boolean;
}): void {
  const toast = useCurrentToast();
  // A call lasts, and its screen leaves them room.
  const isInCall = useActiveCallValue((call) => call?.minimized === false);
  const isCovered = useOverlayActive() && !isInCall;
  const shown = useRef<{ notice: Notice; dismiss: () => boolean }>(undefined);
  useEffect(() => {
    if (shown.current && (isCovered || !isOpen(shown.current.notice))) {
      const wasInterrupted = shown.current.dismiss() && isCovered;
      if (wasInterrupted) setAnnounced(shown.current.notice, false);
      shown.current = undefined;
    }
    const notice = next();
    if (!notice || toast || isCovered) return;
    const timer = setTimeout(() => {
      // Marked before it is shown, so that a change in between can't show it twice.
      setAnnounced(notice, true);
      shown.current = { notice, dismiss: show(notice) };
    }, ANNOUNCE_AFTER_MS);
    return () => clearTimeout(timer);
  });
}
