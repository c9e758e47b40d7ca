import { useEffect } from 'react';
import { CARD_GONE_NOTICE_MS } from '@/attention/cardProtocol';
import { useLatest } from '@/loading/useLatest';

/** Removes a request that was settled elsewhere, once the user had time to read that or has left the view. */
export function useDropHandled(isHandled: boolean, drop: () => void): void {
  const latest = useLatest(drop);
  useEffect(() => {
    if (!isHandled) return;
    const timer = setTimeout(() => latest.current(), CARD_GONE_NOTICE_MS);
    return () => {
      clearTimeout(timer);
      latest.current();
    };
  }, [isHandled, latest]);
}
