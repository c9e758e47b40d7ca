import { useEffect, useRef } from 'react';
import { announce } from '@/platform/announce';
import { t } from '@/text';

/** After this time without a key, the user listens again. A search that takes a while has begun by then. */
const TYPING_RESTS_MS = 800;

/**
 * Has screen readers say how much a search has found: once for each text, since a list may also change by itself.
 * @param found undefined while it isn't known
 */
export function useFoundAnnouncement(text: string, found: number | undefined): void {
  const announced = useRef('');
  useEffect(() => {
    if (!text) announced.current = '';
    if (found === undefined || text === announced.current) return;
    const timer = setTimeout(() => {
      announced.current = text;
      announce(t('files.searchResults', { count: found }));
    }, TYPING_RESTS_MS);
    return () => clearTimeout(timer);
  }, [text, found]);
}
