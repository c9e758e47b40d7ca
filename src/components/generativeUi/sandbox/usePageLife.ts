/** Follows a page by the words of its guard, for the views that show it. */
import { useEffect, useEffectEvent, useState } from 'react';
import { GUARD_WORDS } from './pageWalls';

/** How long a page that loads itself again may take. */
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

  const hearWord = (word: string) => {
    if (word === GUARD_WORDS.ended) setEnded(true);
    if (word !== GUARD_WORDS.started) return;
    setEnded(false);
    onStart?.();
  };
  return { ended, hearWord };
}
