/** Renders a component that only calls a hook, and records the result of each render. */
import { act, memo } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, onTestFinished } from 'vitest';

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

/** `memoised` is for hooks that any screen may use: effect events go stale under `memo()`. */
export function drawHook<Result>(useHook: () => Result, { memoised = false } = {}) {
  const results: Result[] = [];
  const root = createRoot(document.createElement('div'));
  const Plain = ({ useRead }: { useRead: () => Result }) => {
    results.push(useRead());
    return null;
  };
  const Reader = memoised ? memo(Plain) : Plain;
  const draw = (useRead: () => Result) => act(() => root.render(<Reader useRead={useRead} />));
  const unmount = () => act(() => root.unmount());
  draw(useHook);
  onTestFinished(unmount);
  return { results, draw, unmount, now: () => results.at(-1) ?? expect.fail('nothing was rendered') };
}
