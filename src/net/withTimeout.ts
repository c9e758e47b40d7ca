/** Time limits with an error text of the caller's choice. Otherwise use `withDeadline`. */

/** Settles like `pending`, or rejects with `lateText` when the limit passes first. The work itself runs on. */
export function settleWithin<T>(pending: Promise<T>, limitMs: number, lateText: string): Promise<T> {
  return new Promise((resolve, reject) => {
    const timer = setTimeout(() => reject(new Error(lateText)), limitMs);
    pending.then(resolve, reject).finally(() => clearTimeout(timer));
  });
}

export function withTimeout<T>(pending: Promise<T>, limitMs: number, label: string): Promise<T> {
  return settleWithin(pending, limitMs, `${label} timed out`);
}
