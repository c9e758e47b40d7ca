/** A phone's app has no tabs, and starts afresh. */
export const readTabMemory = (_key: string): string | null => null;

export function writeTabMemory(_key: string, _note: string | null): void {}
