/** `npm run bench`: runs every measurement beside this file and prints one table. */
import { readdirSync } from 'node:fs';
import type { Measurement } from './measure';

const rows: Record<string, Record<string, string>> = {};
for (const file of readdirSync(import.meta.dirname)
  .filter((name) => name.endsWith('.bench.ts'))
  .sort()) {
  const { measurements }: { measurements: Measurement[] } = await import(`./${file}`);
  for (const { name, run } of measurements) rows[name] = await run();
}
console.table(rows);
