/** Runs the measurements beside this file and prints one table; with an argument, those of the files that begin so. */
import { readdirSync } from 'node:fs';
import { join } from 'node:path';
import type { Measurement } from './measure';

async function main() {
  const rows: Record<string, Record<string, string>> = {};
  const files = readdirSync(__dirname).filter(
    (name) => name.startsWith(process.argv[2] ?? '') && name.endsWith('.bench.ts'),
  );
  for (const file of files.sort()) {
    const { measurements }: { measurements: Measurement[] } = await import(join(__dirname, file));
    for (const { name, run } of measurements) rows[name] = await run();
  }
  console.table(rows);
}

main();
