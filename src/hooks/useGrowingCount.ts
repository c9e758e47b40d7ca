import { useEffect, useState } from 'react';

/** Runs a task soon, unless the returned function is called before. */
type Schedule = (task: () => void) => () => void;

const soon: Schedule = (task) => {
  const timer = setTimeout(task, 0);
  return () => clearTimeout(timer);
};

/** How many rows of a list to render now, so that a long list never blocks the page. For lists that are drawn whole. */
export function useGrowingCount(total: number, step: number, schedule = soon): number {
  const [count, setCount] = useState(step);
  // Rows that a search hides for a moment would otherwise all come back at once.
  if (count > total + step) setCount(total + step);
  useEffect(() => {
    if (count >= total) return;
    return schedule(() => setCount(count + step));
  }, [count, total, step, schedule]);
  return Math.min(count, total);
}

/** Where each piece of the list begins. Pieces that are components of their own are not drawn again as more follow. */
export function useGrowingPieces(total: number, size: number): number[] {
  const count = useGrowingCount(total, size);
  return Array.from({ length: Math.ceil(count / size) }, (_, piece) => piece * size);
}
