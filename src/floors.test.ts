/** Keeps the floors of ARCHITECTURE.md: a module imports from its own floor and from those below. */
import { readdirSync, readFileSync } from 'node:fs';
import { join, posix } from 'node:path';
import { expect, test } from 'vitest';

const under = (folder: string, names: string) => names.split(' ').map((name) => `${folder}/${name}`);

/** From the bottom up. A room is a folder or a module; of two rooms that hold a module, the inner one counts. */
const FLOORS: Record<string, string[]> = {
  ground: [
    'config',
    'files',
    'encryption',
    'net',
    'platform',
    'utils',
    'assets',
    ...under('sync', 'cache server settings'),
    ...under('companion', 'companionDevices companionStore'),
  ],
  'words and looks': ['text', 'theme', 'modal/modalManager', 'modal/refusedAccess'],
  model: [
    'loading',
    ...under('sync', 'account attachments machines models projects session store submissions transcript'),
  ],
  engine: [
    'auth',
    'rpc',
    'track',
    ...under('sync', 'api engine files ops ota outbox socket todos transcriptLoader uiSlots'),
    ...under('sync', 'apiSocket daemonTransport localDaemonGate localMachineId sessionExistence sync'),
  ],
  features: [
    'attention',
    'companion',
    'live',
    'orlet',
    'quickAsk',
    'realtime',
    ...under('sync', 'browserPane git hostPlugins inbox personas share skills tasks topUp vault'),
    ...under('sync', 'suggestionCommands suggestionFile'),
  ],
  'shared interface': ['components/ui', 'hooks', 'modal'],
  navigation: ['components/navigation'],
  contents: under('components', 'media fileCards generativeUi markdown tools decisions drafts'),
  areas: [
    ...under('components', 'signIn updates voice browserPane remote machines vault plugins models files'),
    ...under('components', 'inbox wobba skills tasks todos settings account share quickAsk live'),
  ],
  conversations: under('components', 'chat composer conversation'),
  shell: ['components/shell'],
  'developer screens': ['components/dev'],
  routes: ['app', 'entry', 'routeFiles'],
};

/** On these floors the order counts too: a room imports only from those before it. */
const IN_ORDER = ['contents', 'areas', 'conversations'];

const ROOMS = Object.entries(FLOORS)
  .flatMap(([floor, rooms], level) =>
    rooms.map((room, place) => ({
      room,
      floor,
      level: IN_ORDER.includes(floor) ? level + place / rooms.length : level,
    })),
  )
  .sort((a, b) => b.room.length - a.room.length);

const floorOf = (path: string) =>
  ROOMS.find(({ room }) => path === room || path.startsWith(`${room}/`) || path.startsWith(`${room}.`));

const IMPORT = /\b(?:from|import|import\(|require\()\s*(?:\/\*.*?\*\/\s*)?'((?:@\/|\.)[^']*)'/g;

function faultsOf(module: string, source: string): string[] {
  const own = floorOf(module);
  if (!own) return [`${module} stands on no floor`];
  return [...source.matchAll(IMPORT)].flatMap(([, name = '']) => {
    const target = name.startsWith('@/') ? name.slice(2) : posix.join(posix.dirname(module), name);
    const other = floorOf(target);
    if (other && other.level <= own.level) return [];
    return [`${module} (${own.floor}) imports ${target} (${other?.floor ?? 'no floor'})`];
  });
}

test('no module imports from a higher floor or a later room, and each stands on a floor', () => {
  const modules = readdirSync(__dirname, { recursive: true, encoding: 'utf8' })
    .map((file) => file.replaceAll('\\', '/'))
    .filter((file) => /\.[jt]sx?$/.test(file) && !/\.(test|fixture|d)\.tsx?$/.test(file));
  expect(modules).toContain('entry.ts');
  expect(modules.flatMap((file) => faultsOf(file, readFileSync(join(__dirname, file), 'utf8')))).toEqual([]);
});

test.each([
  ['utils/a.ts', "import { t } from '@/text';"],
  ['sync/store/a.ts', "import type { A } from '../engine/a';"],
  ['sync/store/a.ts', "export * from '../sync';"],
  ['components/ui/a.ts', "const a = () => import(/* a name */ '../shell/a');"],
  ['hooks/a.ts', "import '@/components/chat/a';"],
  ['components/machines/a.ts', "import '@/components/models/a';"],
  ['sync/loose.ts', ''],
])('a fault is found in %s: %s', (module, source) => {
  expect(faultsOf(module, source)).toHaveLength(1);
});
