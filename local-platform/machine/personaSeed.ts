/**
 * The personas of the owner's computer when it is new, and their past: conversations of the last days, and threads that
 * succeeded or failed.
 */
import { mkdirSync } from 'node:fs';
import { join } from 'node:path';
import type { RecordStore } from '../contract';
import type { Beginning } from './beginnings';
import { PROJECT_FOLDER } from './files/starterFiles';
import type { NewPersona, Persona } from './personas';
import type { SessionBook } from './sessions';
import { agentRecord, type RowDraft, type StreamItem } from './transcript/rows';

/**
 * Milliseconds in an hour. The times in the seed data are hours, and `timeOf` converts them.
 */
const HOUR_MS = 3_600_000;
/**
 * Marks that the seeding has run. The key lies outside the `machine/persona/` prefix of the
 * persona records, so it isn't read as a persona and it outlasts their deletion.
 */
const SEEDED_KEY = 'machine/seeded/personas';

const RECIPES = 'recipe-book';
/** Named like a second working tree of the project, as agents create them. */
const WORKTREE = `${PROJECT_FOLDER}-wt-rain`;
/**
 * Not in `DESK_FOLDERS`, so the seeding doesn't create it. The thread that worked there then
 * reports that its folder doesn't exist.
 */
const GONE_FOLDER = 'old-shed';

/** For a step of a tool, the text is the name of the edited file or of the started thread. */
type Line = [hoursAgo: number, what: 'user' | 'agent' | 'edits' | 'dispatches', text: string];

/**
 * A past conversation. `folder` is relative to the home directory; without it, the persona's
 * folder applies, and then the project folder. Without `ended`, the last turn counts as finished
 * normally.
 */
type Conversation = {
  id: string;
  name: string;
  lines: Line[];
  folder?: string;
  ended?: 'failed' | 'stopped';
  unread?: boolean;
};

/**
 * `folder` replaces `workdir` because the home directory is known only when `seedPersonas` runs,
 * which joins the two.
 */
export type SeededPersona = Omit<NewPersona, 'workdir'> & {
  id: string;
  folder?: string;
  /** The persona's main conversations, the oldest first. The last one is the current one. */
  main: Conversation[];
  threads: Conversation[];
};

/**
 * A constant of its own because it is used three times: as a thread of Clover, for the id in the
 * main conversation that started it, and for the title of the dispatch call in `rowsOf`.
 */
const WATERING: Conversation = {
  id: 'clover-watering',
  name: 'Work out the weekly watering',
  /** This folder is part of the other personas' repository. */
  folder: `${PROJECT_FOLDER}/notes`,
  lines: [
    [27, 'user', 'Work out how much water the beds need in a week.'],
    [26.9, 'agent', 'All beds together need **36 litres** a week, most of it for the tomatoes.'],
  ],
};

export const DESK_FOLDERS = [RECIPES, WORKTREE];

/**
 * Within a conversation the hours must fall from line to line, since the first line gives the time
 * of creation and the last one the time of the latest activity.
 */
export const DESK_PERSONAS: SeededPersona[] = [
  {
    id: 'clover',
    name: 'Clover',
    color: '#34C759',
    memoryMode: 'independent',
    folder: PROJECT_FOLDER,
    main: [
      {
        id: 'clover-winter',
        name: 'Clover',
        lines: [
          [200, 'user', 'Which beds rest over the winter?'],
          [199.9, 'agent', 'The north bed. I would cover it with leaves.'],
        ],
      },
      {
        id: 'clover-main',
        name: 'Clover',
        lines: [
          [27.1, 'user', 'How much water do the beds need?'],
          [27, 'dispatches', WATERING.id],
          [26.9, 'user', `[子会话完成] 你派出的子会话 ${WATERING.id}\n\nAll beds need 36 litres a week.`],
          [26.8, 'agent', '36 litres a week for all beds. The tomatoes take half of it.'],
          [3, 'user', 'Write down what we cook with the beans.'],
          [2.9, 'edits', `${RECIPES}/beans.md`],
          [2.9, 'agent', 'Done. There are three recipes for beans now.'],
        ],
      },
    ],
    threads: [
      WATERING,
      {
        id: 'clover-rain',
        name: 'Read the rain gauge',
        folder: WORKTREE,
        ended: 'failed',
        lines: [
          [25, 'user', 'Read the rain gauge every morning.'],
          [24.9, 'agent', 'The gauge does not answer. Is it switched on?'],
        ],
      },
      {
        id: 'clover-beans',
        name: 'Collect recipes for beans',
        folder: RECIPES,
        unread: true,
        lines: [
          [5, 'user', 'Find three good recipes for beans.'],
          [4.8, 'agent', 'Soup, salad and a stew. The stew keeps for three days.'],
        ],
      },
      {
        id: 'clover-shed',
        name: 'List the tools in the shed',
        folder: GONE_FOLDER,
        ended: 'stopped',
        lines: [
          [60, 'user', 'List the tools in the shed.'],
          [59.9, 'agent', 'Two rakes, a spade,'],
        ],
      },
    ],
  },
  {
    id: 'pip',
    name: 'Pip',
    color: '#FF9500',
    memoryMode: 'shared',
    main: [
      {
        id: 'pip-main',
        name: 'Pip',
        unread: true,
        lines: [
          [8, 'user', 'Remind me what to buy for the weekend.'],
          [7.9, 'agent', 'Seeds, twine and a new watering can.'],
        ],
      },
    ],
    threads: [],
  },
];

/** Creates the personas only once, so that a deleted one doesn't come back. */
export function seedPersonas(
  store: RecordStore,
  sessions: SessionBook,
  home: string,
  now: number,
  { folders, personas, welcome }: Beginning,
  keep: (persona: Persona) => void,
): void {
  if (store.get(SEEDED_KEY)) return;
  store.set(SEEDED_KEY, true);
  // With `recursive`, missing parent folders are created too, and a folder that already exists is
  // no error.
  for (const folder of folders) mkdirSync(join(home, folder), { recursive: true });

  // This record just points to the welcome conversation and doesn't create it. If no session has
  // that id, `Personas.open` starts a new one.
  keep({
    id: 'default',
    name: 'Wobba',
    color: '#5B8DEF',
    memoryMode: 'shared',
    isDefault: true,
    mainThreadId: welcome.id,
    createdAt: new Date(now).toISOString(),
  });
  // Taking out `main`, `threads` and `folder` keeps them from being stored with the persona,
  // because the rest is spread into its record below.
  for (const { main, threads, folder, ...persona } of personas) {
    const chain = main.map(({ id }) => id);
    // The first line of the oldest main conversation dates the persona. Clover was thus created
    // 200 hours before `now`; a persona without such a line is created at `now`.
    const [firstLine] = main[0]?.lines ?? [];
    for (const conversation of [...main, ...threads]) {
      const path = join(home, conversation.folder ?? folder ?? PROJECT_FOLDER);
      addConversation(sessions, conversation, path, home, now);
      // A chain needs at least two main conversations. Both of Clover's get `['clover-winter',
      // 'clover-main']`, while `pip-main` and all threads get undefined.
      const continuationChain = chain.includes(conversation.id) && chain.length > 1 ? chain : undefined;
      // The session must exist by now, and `addConversation` creates none for a conversation
      // without lines. So each seeded conversation needs at least one line.
      sessions.changeMetadata(conversation.id, { wobbaId: persona.id, continuationChain });
    }
    // The last main conversation becomes the current one and the others become `earlier`: for
    // Clover, `clover-main` and `['clover-winter']`.
    keep({
      ...persona,
      ...(folder && { workdir: join(home, folder) }),
      isDefault: false,
      mainThreadId: chain.at(-1) ?? '',
      earlier: chain.slice(0, -1),
      createdAt: new Date(firstLine ? timeOf(firstLine, now) : now).toISOString(),
    });
  }
}

/**
 * Fractions of an hour are fine: 2.9 hours are 10,440,000 ms before `now`, six minutes after a
 * line at 3 hours.
 */
function timeOf([hoursAgo]: Line, now: number): number {
  return now - hoursAgo * HOUR_MS;
}

function addConversation(
  sessions: SessionBook,
  { id, name, lines, ended, unread = false }: Conversation,
  path: string,
  home: string,
  now: number,
): void {
  const [first] = lines;
  const last = lines.at(-1);
  if (!first || !last) return;
  sessions.create({ id, name, path, createdAt: timeOf(first, now) });
  const transcript = sessions.transcript(id);
  // Row ids count from 1, as in `clover-main-1`. A step of a tool yields two rows, which get the
  // same time.
  lines.forEach((line, index) => {
    for (const row of rowsOf(line, `${id}-${index + 1}`, home)) transcript.append(row, timeOf(line, now));
  });
  // This must follow the loop, because the preview takes the transcript's `headSeq` after the last
  // row was appended.
  const at = timeOf(last, now);
  sessions.set(id, {
    seq: 1,
    updatedAt: at,
    activeAt: at,
    lastUserMessageAt: at,
    lastMessagePreview: { text: last[2], at, seq: transcript.headSeq },
    lastTurnError: ended === 'failed',
    unread,
    lastReplyTurnId: `${id}-turn`,
  });
  // `wasStopped` belongs to the session's record and not to its view, so it goes through `keep`
  // instead of `set`.
  sessions.keep(id, { wasStopped: ended === 'stopped' });
}

/**
 * Turns a line into transcript rows: one for a message, two for a step of a tool.
 */
function rowsOf([, what, text]: Line, id: string, home: string): RowDraft[] {
  const agentRow = (item: StreamItem, rowId = id): RowDraft => ({
    id: rowId,
    role: 'assistant',
    text: agentRecord({ ...item, id }),
  });
  // The shared `callId` ties the result to its call. The suffix keeps the two row ids distinct.
  const call = (name: string, input: object, output: unknown) => [
    agentRow({ type: 'tool-call', callId: id, name, input }),
    agentRow({ type: 'tool-result', callId: id, output, isError: false }, `${id}-result`),
  ];
  switch (what) {
    case 'user':
      return [{ id, role: 'user', text }];
    case 'agent':
      return [agentRow({ type: 'message', message: text })];
    case 'edits':
      // The path must lie below the home directory for `touchedWorkspaces` to count it. This one
      // gives the folder `recipe-book` and the file `beans.md`.
      return call('Write', { file_path: join(home, text), content: '# Beans\n' }, 'Written.');
    case 'dispatches':
      // The started thread's id is in the result, as JSON text, and not in the input of the call.
      return call('dispatch_task', { title: WATERING.name }, JSON.stringify({ session_id: text }));
  }
}
