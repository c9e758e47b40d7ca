/** A port whose requests the test answers itself, in the order it wants. */
export function requestsByHand<Args extends unknown[], Answer>() {
  const requests: { args: Args; answer: (answer: Answer) => void; fail: (error?: Error) => void }[] = [];
  const ask = (...args: Args) =>
    new Promise<Answer>((answer, refuse) => {
      requests.push({ args, answer, fail: (error = new Error('unreachable')) => refuse(error) });
    });
  /** The oldest request that is not answered yet. */
  const next = () => {
    const request = requests.shift();
    if (!request) throw new Error('Nothing was requested');
    return request;
  };
  return { ask, next, waiting: requests };
}

/** Lets everything run that has been settled. */
export async function settled(): Promise<void> {
  await new Promise((resolve) => setImmediate(resolve));
}
