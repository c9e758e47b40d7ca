import { act } from 'react';
import { expect } from 'vitest';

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
