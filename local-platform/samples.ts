/** A sample file of each type, as common programs write them. See scripts/sampleFiles.mjs. */
import { cpSync, readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';

const FOLDER = fileURLToPath(new URL('./samples', import.meta.url));

export const sampleNames = (): string[] => readdirSync(FOLDER);

/** The id under which the server keeps a sample. */
export const sampleId = (name: string): string => Buffer.from(name).toString('base64url');

export const sampleNameOf = (id: string): string => Buffer.from(id, 'base64url').toString();

/** Null when there is no such sample. */
export function readSample(name: string): Buffer | null {
  return sampleNames().includes(name) ? readFileSync(join(FOLDER, name)) : null;
}

export function layOutSamples(folder: string): void {
  cpSync(FOLDER, folder, { recursive: true });
}
