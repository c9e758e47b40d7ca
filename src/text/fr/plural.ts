/** The ending of a counted word: it takes an "s" unless there is exactly one, so also for none. */
export const s = (count: string | number): string => (count === 1 ? '' : 's');
