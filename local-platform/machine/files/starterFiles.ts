import { existsSync, mkdirSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { git } from './git';

/** The folder in which new conversations work: a small repository with something committed and something changed. */
export const PROJECT_FOLDER = 'garden-planner';

const COMMITTED = {
  'README.md': `# Garden planner

Plans the beds of a small garden: what grows where, and how much water it needs.

| Folder | Holds |
|---|---|
| \`src\` | the planner |
| \`data\` | the plants |
`,
  'todo.md': `# To do

- [x] Measure the beds
- [ ] Buy seeds
- [ ] Mend the watering can
- [ ] Ask the neighbours about the fence
`,
  'src/beds.ts': `export type Bed = { number: number; plant: string; litres: number };

export const beds: Bed[] = [
  { number: 1, plant: 'tomatoes', litres: 18 },
  { number: 2, plant: 'beans', litres: 12 },
  { number: 3, plant: 'carrots', litres: 6 },
];
`,
  'src/water.ts': `import { beds } from './beds';

/** Litres for all beds in a week, less what the rain brings. */
export function waterNeeded(rainLitres: number): number {
  const needed = beds.reduce((sum, bed) => sum + bed.litres, 0);
  return Math.max(0, needed - rainLitres);
}
`,
  'data/plants.csv': 'plant,sow,harvest\ntomatoes,March,August\nbeans,May,July\ncarrots,April,September\n',
};

const CHANGED_SINCE = {
  'data/plants.csv': `${COMMITTED['data/plants.csv']}kale,June,November\n`,
  'notes/soil.md': '# Soil\n\nThe south bed dries out first.\n',
};

function write(folder: string, files: Record<string, string>): void {
  for (const [name, text] of Object.entries(files)) {
    const path = join(folder, name);
    mkdirSync(dirname(path), { recursive: true });
    writeFileSync(path, text);
  }
}

/** Lays the starter files out once; without git on this computer they are only files. */
export async function layOutStarterFiles(home: string): Promise<string> {
  const project = join(home, PROJECT_FOLDER);
  if (existsSync(project)) return project;
  write(home, { 'shopping.txt': 'seeds\ntwine\na new watering can\n' });
  write(project, COMMITTED);
  const author = ['-c', 'user.name=Stand-in', '-c', 'user.email=stand-in@localhost'];
  await git(['init', '--quiet', '--initial-branch=main'], project, home);
  await git(['add', '.'], project, home);
  await git([...author, 'commit', '--quiet', '--message', 'Begin the garden planner'], project, home);
  write(project, CHANGED_SINCE);
  return project;
}
