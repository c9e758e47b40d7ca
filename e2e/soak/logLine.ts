const startedAt = Date.now();

/** Prints a line with the time since the start, so that each problem appears after its cause. */
export function logLine(text: string): void {
  const seconds = Math.round((Date.now() - startedAt) / 1000);
  console.log(`${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, '0')}  ${text}`);
}
