import { appendFileSync, mkdirSync } from 'node:fs';
import { dirname, join } from 'node:path';

/** Every background run writes its log into a real file. */
export const runLogPath = (home: string, runId: string) => join(home, 'runs', `${runId}.log`);

export function logRun(home: string, runId: string, line: string): void {
  const file = runLogPath(home, runId);
  mkdirSync(dirname(file), { recursive: true });
  appendFileSync(file, `${line}\n`);
}
