import { useEffect, useState } from 'react';

/** For a list that is drawn whole: how many of its rows to draw by now, so that a long one never holds the page up. */
export function useGrowingCount(total: number, step: number): number {
  const [count, setCount] = useState(step);
  // What a search leaves out for a moment would otherwise come back in one piece.
  if (count > total + step) setCount(total + step);
  useEffect(() => {
    if (count >= total) return;
    const timer = setTimeout(() => setCount(count + step), 0);
    return () => clearTimeout(timer);
  }, [count, total, step]);
  return Math.min(count, total);
}

/** Where each piece of the list begins. Pieces that are components of their own are not drawn again as more follow. */
export function useGrowingPieces(total: number, size: number): number[] {
  const count = useGrowingCount(total, size);
  return Array.from({ length: Math.ceil(count / size) }, (_, piece) => piece * size);
}
