/** Mounts a hook for the length of a test, and keeps what it returned in every render. */
import { act, memo } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, onTestFinished } from 'vitest';

export function mountHook<Input, Result>(useHook: (input: Input) => Result, first: NoInfer<Input>) {
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
  const renders: Result[] = [];
  // Most screens are memoised, and effect events go stale there.
  const Probe = memo(({ input }: { input: Input }) => {
    renders.push(useHook(input));
    return null;
  });
  const root = createRoot(document.createElement('div'));
  const render = (input: Input) => act(() => root.render(<Probe input={input} />));
  const unmount = () => act(() => root.unmount());
  render(first);
  onTestFinished(unmount);
  return { renders, render, unmount, now: () => renders.at(-1) ?? expect.fail('nothing was rendered') };
}

/** An operation whose calls the test settles by hand. */
export function manualCalls<Args extends unknown[], Answer>() {
  const calls: { args: Args; resolve: (answer: Answer) => void; reject: (error: unknown) => void }[] = [];
  const at = (index: number) => calls[index] ?? expect.fail(`call ${index} was not made`);
  return {
    calls,
    call: (...args: Args) => new Promise<Answer>((resolve, reject) => calls.push({ args, resolve, reject })),
    answer: (index: number, answer: Answer) => act(async () => at(index).resolve(answer)),
    fail: (index: number, error: unknown) => act(async () => at(index).reject(error)),
  };
}
