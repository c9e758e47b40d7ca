/** Draws a component that only calls a hook, and keeps what each drawing got. */
import { act } from 'react';
import { createRoot } from 'react-dom/client';

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

export function drawHook<Result>(useHook: () => Result) {
  const results: Result[] = [];
  const root = createRoot(document.createElement('div'));
  const Reader = ({ useRead }: { useRead: () => Result }) => {
    results.push(useRead());
    return null;
  };
  const draw = (useRead: () => Result) => act(() => root.render(<Reader useRead={useRead} />));
  draw(useHook);
  return { results, draw, unmount: () => act(() => root.unmount()) };
}
