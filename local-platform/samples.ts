/** One file of each kind, as people's programs write them. See scripts/sampleFiles.mjs. */
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';

const FOLDER = fileURLToPath(new URL('./samples', import.meta.url));

export const sampleNames = (): string[] => readdirSync(FOLDER);

/** Nothing when there is no such sample. */
export function readSample(name: string): Buffer | null {
  return sampleNames().includes(name) ? readFileSync(join(FOLDER, name)) : null;
}
