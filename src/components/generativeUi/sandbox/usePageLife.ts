/** Follows the life of a page through what its first script reports, for the views that show it. */
import { useEffect, useEffectEvent, useState } from 'react';
import type { PageWord } from '@/platform/pageScript';

/** How long a page may take to reload itself. */
const RESTART_MS = 1000;

/** What the user does in a page. "move" follows a press, once the pointer has left its place. */
export type PageGesture = Extract<PageWord, 'press' | 'move' | 'key'>;

type PageLifeEvents = {
  onStart?: () => void;
  onLeave?: () => void;
  onGesture?: (gesture: PageGesture) => void;
};

export function usePageLife({ onStart, onLeave, onGesture }: PageLifeEvents) {
  const [ended, setEnded] = useState(false);
  const leave = useEffectEvent(() => onLeave?.());
  useEffect(() => {
    if (!ended) return;
    const leaving = setTimeout(() => leave(), RESTART_MS);
    return () => clearTimeout(leaving);
  }, [ended]);

  const handleWord = (word: PageWord) => {
    if (word === 'press' || word === 'move' || word === 'key') onGesture?.(word);
    if (word === 'ended') setEnded(true);
    if (word !== 'started') return;
    setEnded(false);
    onStart?.();
  };
  return { ended, handleWord };
}
