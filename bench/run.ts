/**
 * Runs the measurements beside this file and prints one table. An argument selects the files whose names begin with it.
 */
import { readdirSync } from 'node:fs';
import { join } from 'node:path';
import type { Measurement } from './measure';

/** With the gaps between them, the columns fit into 120 characters. */
const WIDTHS = [38, 50, 28];
const GAP = '  ';

async function main() {
  const files = readdirSync(__dirname).filter(
    (name) => name.startsWith(process.argv[2] ?? '') && name.endsWith('.bench.ts'),
  );
  printRow([['what'], ['result'], ['wanted']]);
  for (const file of files.sort()) {
    const { measurements }: { measurements: Measurement[] } = await import(join(__dirname, file));
    for (const { name, wanted, run } of measurements) printRow([[name], await run(), [wanted]]);
  }
}

function printRow(cells: string[][]): void {
  const columns = WIDTHS.map((width, column) => ({
    width,
    lines: (cells[column] ?? []).flatMap((text) => wrap(text, width)),
  }));
  const height = Math.max(...columns.map(({ lines }) => lines.length));
  for (let line = 0; line < height; line++) {
    const parts = columns.map(({ width, lines }) => (lines[line] ?? '').padEnd(width));
    console.log(parts.join(GAP).trimEnd());
  }
  console.log(WIDTHS.map((width) => '─'.repeat(width)).join(GAP));
}

/** Breaks lines at spaces, and within a word only when it is longer than a line. */
function wrap(text: string, width: number): string[] {
  return text.match(new RegExp(`\\S.{0,${width - 1}}(?=\\s|$)|\\S{${width}}`, 'g')) ?? [];
}

// A measurement that fails ends the process with its error.
void main();
