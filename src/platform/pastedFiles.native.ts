export function usePastedFiles(): void {}
