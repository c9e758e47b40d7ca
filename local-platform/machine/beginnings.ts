/** The name and the first contents of each kind of machine. */
import type { MachineCondition, MachineRole, RecordStore } from '../contract';
import { type AgentDefinition, GARDENER } from './agentDefinitions';
import { layOutPlainFiles, layOutStarterFiles } from './files/starterFiles';
import { DESK_FOLDERS, DESK_PERSONAS, type SeededPersona } from './personaSeed';
import type { SeededProfile } from './profileSeed';
import { WELCOME, WELCOME_SESSION_ID } from './seed';
import type { Schedules } from './tasks/schedules';
import { seedTasks } from './tasks/seed';
import type { WorkPlans } from './tasks/workPlans';
import type { SeededSecret } from './vault';

/**
 * What differs between the machines, as plain data and two functions. An optional field that is
 * left out means that the machine starts without that thing, except for `host`, which has a
 * default.
 */
export type Beginning = {
  /** The machine's name. Defaults to that of this computer. */
  host?: string;
  disk?: MachineCondition['disk'];
  /** Writes the first files, and returns the folder in which new conversations work. */
  layOutFiles(home: string): Promise<string>;
  /** The default persona's main conversation. Conversation ids are unique across all machines. */
  welcome: { id: string; text: string };
  hasEmptyConversation?: boolean;
  /** Whether the machine has a year of usage already. */
  hasUsedModels?: boolean;
  personas: SeededPersona[];
  agents?: AgentDefinition[];
  /** The contents of the vault. Without them, the machine has no vault yet. */
  secrets?: SeededSecret[];
  /** Models with keys of the user's own. */
  profiles?: SeededProfile[];
  folders: string[];
  seedTasks(store: RecordStore, plans: WorkPlans, schedules: Schedules, now: number): void;
};

/**
 * Gives no `host`, so this machine goes by the name of the computer it runs on. It is also the one
 * beginning here with an agent definition and secrets.
 */
const DESK: Beginning = {
  layOutFiles: layOutStarterFiles,
  welcome: { id: WELCOME_SESSION_ID, text: WELCOME },
  hasEmptyConversation: true,
  hasUsedModels: true,
  personas: DESK_PERSONAS,
  agents: [GARDENER],
  secrets: [
    {
      id: 'weather-station',
      description: 'Token with which the station on the roof sends its readings',
      value: 'wx-7Q4m-roof-2291',
      usedDaysAgo: 0.1,
    },
    {
      id: 'seed-shop/account',
      description: 'Password of the seed shop',
      value: 'Ranunculus-38!',
      usedDaysAgo: 12,
    },
    {
      id: 'github-token',
      description: 'Pushes the garden notes',
      value: 'ghp_made_up_0000',
      usedDaysAgo: 400,
    },
    { id: 'greenhouse.wifi', value: 'tomatoes-need-warmth' },
  ],
  folders: DESK_FOLDERS,
  seedTasks,
};

/**
 * Names both the folder that `layOutFiles` fills and the one in which the persona works, so the
 * two can't drift apart.
 */
const ALBUM = 'photo-album';
/**
 * Marks in the machine's store that the laptop's schedule has been created.
 */
const LAPTOP_TASKS_KEY = 'machine/seeded/tasks';

const LAPTOP: Beginning = {
  host: 'travel-laptop',
  profiles: [
    {
      id: 'travel-guide',
      name: 'Travel guide',
      model: 'guide-large',
      thinking: true,
      key: 'made-up-key-4d21',
    },
    {
      id: 'travel-captions',
      name: 'Captions',
      model: 'captions-small',
      thinking: false,
      key: 'made-up-key-4d21',
    },
    { id: 'travel-maps', name: 'Maps', model: 'maps-2', thinking: false, key: 'made-up-key-90be' },
  ],
  disk: 'urgent',
  // The function is async because the type asks for a promise, which also turns an error thrown
  // while writing into a rejection.
  layOutFiles: async (home) =>
    layOutPlainFiles(home, ALBUM, {
      'README.md': '# Photo album\n\nPictures of the journeys, a folder for each year.\n',
      '2029/places.txt': 'the lake\nthe old mill\nthe harbour\n',
    }),
  welcome: {
    id: 'laptop-welcome',
    text: 'This is the laptop. Write **help** here too, or have the other computer turn me off and on: `turn the laptop off`.',
  },
  personas: [
    {
      id: 'juniper',
      name: 'Juniper',
      color: '#AF52DE',
      memoryMode: 'independent',
      folder: ALBUM,
      main: [
        {
          id: 'juniper-main',
          name: 'Juniper',
          lines: [
            [50, 'user', 'Which pictures are from the lake?'],
            [49.9, 'agent', 'Twelve of them, all from the second day.'],
          ],
        },
      ],
      threads: [
        {
          id: 'juniper-captions',
          name: 'Write captions for the album',
          lines: [
            [49, 'user', 'Write a caption for each picture.'],
            [48.8, 'agent', 'The twelve captions are written.'],
          ],
        },
      ],
    },
  ],
  folders: [],
  // May be called again with the same store: the mark makes every later call return at once, so
  // the schedule isn't created twice, nor brought back after the user has removed it. `0 21 * * *`
  // means each day at 21:00. The `session_id` has to stay the id of Juniper's main conversation
  // above.
  seedTasks(store, _plans, schedules) {
    if (store.get(LAPTOP_TASKS_KEY)) return;
    store.set(LAPTOP_TASKS_KEY, true);
    schedules.create({
      id: 'photo-backup',
      name: 'Back up the pictures',
      task_prompt: 'Copy the new pictures to the other computer.',
      schedule: { kind: 'cron', expr: '0 21 * * *' },
      session_id: 'juniper-main',
    });
  },
};

/**
 * Built for each site, since the name and the conversation id must differ between machines. The
 * site `herbs` gives the host `site-herbs` and the conversation `site-herbs-welcome`.
 */
const hosted = (site: string): Beginning => ({
  host: `site-${site}`,
  layOutFiles: async (home) =>
    layOutPlainFiles(home, 'site', { 'index.html': `<!doctype html>\n<title>${site}</title>\n` }),
  welcome: {
    id: `site-${site}-welcome`,
    text: `I look after the site **${site}**. Write **help** to see what I can show.`,
  },
  personas: [],
  folders: [],
  // The field is required, so a machine without first tasks passes a function that does nothing.
  seedTasks: () => {},
});

/**
 * Gets the same starter files and welcome text as the desk, but an id made from its own name,
 * because the desk's id may not occur twice: `attic` gives `attic-welcome`. It has no secrets, and
 * therefore no vault at first.
 */
const connected = (name: string): Beginning => ({
  host: name,
  layOutFiles: layOutStarterFiles,
  welcome: { id: `${name}-welcome`, text: WELCOME },
  personas: [],
  folders: [],
  seedTasks: () => {},
});

/**
 * The desk and the laptop return the same object at each call, so callers must not change it; the
 * other two build a new one. There is no default case: under strict checks, the compiler then
 * reports a new kind of role that is not handled here.
 */
export function beginningOf(role: MachineRole): Beginning {
  switch (role.kind) {
    case 'desk':
      return DESK;
    case 'laptop':
      return LAPTOP;
    case 'hosted':
      return hosted(role.site);
    case 'connected':
      return connected(role.name);
  }
}
