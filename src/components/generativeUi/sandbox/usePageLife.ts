/** Follows the life of a page through the messages of its guard, for the views that show it. */
import { useEffect, useEffectEvent, useState } from 'react';
import { GUARD_WORDS } from './pageWalls';

/** How long a page may take to reload itself. */
const RESTART_MS = 1000;

type PageLifeEvents = { onStart?: () => void; onLeave?: () => void };

export function usePageLife({ onStart, onLeave }: PageLifeEvents) {
  const [ended, setEnded] = useState(false);
  const leave = useEffectEvent(() => onLeave?.());
  useEffect(() => {
    if (!ended) return;
    const leaving = setTimeout(() => leave(), RESTART_MS);
    return () => clearTimeout(leaving);
  }, [ended]);

  const handleWord = (word: string) => {
    if (word === GUARD_WORDS.ended) setEnded(true);
    if (word !== GUARD_WORDS.started) return;
    setEnded(false);
    onStart?.();
  };
  return { ended, handleWord };
}
