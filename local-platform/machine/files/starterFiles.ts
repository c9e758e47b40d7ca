/*
 * Lays out a small project whose git status shows many kinds of change at once. Two commits come
 * first, then staged edits and a rename, and last a deletion and edits that stay unstaged. Each
 * step writes over the files of the one before, so the order decides what git reports for each
 * file. The project folder's existence is the only sign that the work has been done.
 */
import { existsSync, mkdirSync, rmSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { layOutSamples } from '../../samples';
import { git } from './git';

/** The folder in which new conversations work: a small repository with commits, and with changes of every kind. */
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

/**
 * Joins the second commit. Later steps rename, delete or edit these files. Some names hold Chinese
 * characters, a space or an apostrophe, so paths that need quoting occur as well.
 */
const NOTES = {
  'data/种植日历.csv': '月份,作物\n三月,番茄\n五月,豆角\n',
  'notes/fence.md': '# Fence\n\nThe old fence leans towards the road.\n',
  "notes/Grandma's compost.md": '# Compost\n\n1. Leaves\n2. Kitchen scraps\n3. Patience\n',
  'notes/shed.md': '# Shed\n\nTwo rakes, a spade and a watering can with a hole.\n',
  'notes/watering.md': '# Watering\n\nIn the morning.\n',
};

/** These changes are staged. One of the files is changed again afterwards. */
const STAGED_SINCE = {
  'src/frost.ts':
    '/** Below this many degrees the young plants need a cover. */\nexport const FROST_BELOW = 4;\n',
  'notes/watering.md': '# Watering\n\nIn the morning, before the sun is high.\n',
};

/**
 * Written after the last staging, so these edits stay unstaged. The file notes/watering.md builds
 * on its staged text and therefore has staged and unstaged changes together. As notes/soil.md
 * occurs in no earlier set, it is untracked.
 */
const CHANGED_SINCE = {
  'data/plants.csv': `${COMMITTED['data/plants.csv']}kale,June,November\n`,
  'data/种植日历.csv': `${NOTES['data/种植日历.csv']}六月,羽衣甘蓝\n`,
  "notes/Grandma's compost.md": '# Compost\n\n1. Leaves\n2. Coffee grounds\n3. Kitchen scraps\n4. Patience\n',
  'notes/watering.md': `${STAGED_SINCE['notes/watering.md']}\nNever at noon.\n`,
  'notes/soil.md': '# Soil\n\nThe south bed dries out first.\n',
};

/**
 * Creates the folders that a name such as src/beds.ts needs, and overwrites files that already
 * exist.
 */
function write(folder: string, files: Record<string, string>): void {
  for (const [name, text] of Object.entries(files)) {
    const path = join(folder, name);
    mkdirSync(dirname(path), { recursive: true });
    writeFileSync(path, text);
  }
}

/** Writes files into a folder without a repository. */
export function layOutPlainFiles(home: string, folder: string, files: Record<string, string>): string {
  const project = join(home, folder);
  // An existing folder is left as it is, even if its files differ from those given.
  if (!existsSync(project)) write(project, files);
  return project;
}

/** Writes the starter files once. Without git on this computer, they are plain files. */
export async function layOutStarterFiles(home: string): Promise<string> {
  const project = join(home, PROJECT_FOLDER);
  // Keeps whatever was changed in the project since it was laid out.
  if (existsSync(project)) return project;
  // Lies in the home itself, outside the repository.
  write(home, { 'shopping.txt': 'seeds\ntwine\na new watering can\n' });
  write(project, COMMITTED);
  // The git helper hides personal settings, so a commit would have no author without these. They
  // are options of git itself and must stand before the word commit.
  const author = ['-c', 'user.name=Stand-in', '-c', 'user.email=stand-in@localhost'];
  // The helper reports a failure in its result instead of throwing, and the results are not read
  // here. That is why the files still get written when git is absent.
  const run = (...args: string[]) => git(args, project, home);
  const commit = async (message: string) => {
    await run('add', '.');
    await run(...author, 'commit', '--quiet', '--message', message);
  };
  // Comes before the first commit, whose add takes in everything in the project folder.
  layOutSamples(join(project, 'samples'));
  await run('init', '--quiet', '--initial-branch=main');
  await commit('Begin the garden planner');
  write(project, NOTES);
  await commit('Write down what we know of the garden');
  write(project, STAGED_SINCE);
  // Must run before the deletion and the last edits, or they would be staged too.
  await run('add', '.');
  // Moves the file and stages the rename in one step. Git moves only tracked files, so this needs
  // the second commit.
  await run('mv', 'notes/shed.md', 'notes/tool shed.md');
  // Deletes the file without telling git, which leaves an unstaged deletion.
  rmSync(join(project, 'notes/fence.md'));
  write(project, CHANGED_SINCE);
  return project;
}
