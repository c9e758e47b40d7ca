/** The memory of a new machine's personas. */
import { join } from 'node:path';
import { PROJECT_FOLDER } from '../files/starterFiles';
import type { Memories, MemoryPage } from './memory';

/**
 * Ages below are given in hours, while the stored times are in milliseconds: 5 hours are
 * 18,000,000.
 */
const HOUR_MS = 3_600_000;

/** Each plant with the times of sowing and harvest, and what the user has learnt about it. */
const PLANTS = `
Tomatoes|March|August|Need the most water of all. Never from above.
Beans|May|July|Grow well beside the carrots.
Carrots|April|September|Thin them out twice.
Kale|June|November|Tastes better after the first frost.
Onions|March|August|Stop watering when the leaves fall over.
Garlic|October|July|Plant the cloves with the tip upwards.
Peas|March|June|Need a net to climb.
Lettuce|March|October|Sow a little every two weeks.
Spinach|March|May|Bolts as soon as it gets hot.
Pumpkins|May|October|One plant takes two square metres.
Courgettes|May|September|Two plants are enough for everybody.
Cucumbers|May|August|Bitter when they get too little water.
Potatoes|April|September|Heap up earth around the stems.
Leeks|April|November|Plant them deep, so that they stay white.
Beetroot|April|October|The young leaves go into the salad.
Radishes|March|June|Ready in four weeks.
Celery|March|October|Is never to dry out.
Fennel|June|October|Keep it away from the tomatoes.
Chard|April|October|Cut the outer leaves, the rest grows on.
Peppers|February|September|Start them indoors.
Sweetcorn|May|September|Plant in a block, not in a row.
Strawberries|August|June|New plants every third year.
Basil|April|September|Pinch out the flowers.
Parsley|March|November|Takes a month to come up.
Chives|March|October|Comes back by itself.
`;

/**
 * Builds two complete records, one for the shared memory and one for the starter project, and
 * hands each to `keep`. Nothing is stored here: the caller decides whether a record is wanted, and
 * `Memory` takes it only for an owner that has none. Both records are therefore built at each
 * start, even when neither is used.
 */
export function seedMemories(
  home: string,
  now: number,
  keep: (owner: string | null, memories: Memories) => void,
) {
  // Times are relative to the start, so that a new machine's memory looks recent on whatever day
  // it is first used. Once stored they stay fixed and grow older with the clock.
  const ago = (hours: number) => now - hours * HOUR_MS;

  // The text begins and ends with a line break. Without `trim` the first and last lines would be
  // empty and become two pages without a title, both at `knowledge/.md`. The 25 rows match the "25
  // pages" in the summary of the shared dream below, so a change to their number has to be made
  // there too.
  const plants = PLANTS.trim()
    .split('\n')
    .map((line, index): MemoryPage => {
      // The Beans row gives the path `knowledge/beans.md`, the text "Grow well beside the
      // carrots." followed by the sowing line, and an age of 30 + 1 * 7 = 37 hours. The last row,
      // at index 24, is 198 hours old. A missing part becomes an empty string rather than the word
      // "undefined" in the text. The path comes from the title, so titles must differ in more than
      // case.
      const [title = '', sow = '', harvest = '', learnt = ''] = line.split('|');
      return {
        path: `knowledge/${title.toLowerCase()}.md`,
        group: 'knowledge',
        title,
        description: learnt,
        text: `${learnt}\n\nSow in **${sow}**, harvest from **${harvest}** on.\n`,
        mtimeMs: ago(30 + index * 7),
      };
    });

  // The order of the pages is also the order of the groups in `topics`: user, workflow, knowledge.
  // Events stand newest first, as `#write` adds them. With `seenAt` at 0 the dream of 30 hours ago
  // counts as unseen, so the badge of this memory starts as 'new'. Accepting `shared-1` adds a
  // page in a group that doesn't exist yet, and puts it before all others.
  keep(null, {
    seenAt: 0,
    pages: [
      {
        path: 'user/about.md',
        group: 'user',
        title: 'How you like your answers',
        description: 'Short, with the result first.',
        text: '- The **result first**, then the reasons.\n- Amounts in litres and metres.\n- No more than three suggestions at a time.\n',
        mtimeMs: ago(6),
      },
      {
        path: 'user/week.md',
        group: 'user',
        title: 'Your week',
        description: 'In the garden on Saturdays, shopping on Fridays.',
        text: 'You are in the garden on **Saturdays**. On Fridays you buy what is missing, so the list should be ready on Thursday evening.\n',
        mtimeMs: ago(50),
      },
      {
        path: 'workflow/shopping.md',
        group: 'workflow',
        title: 'Before a shopping list is made',
        text: '1. Look into the shed first: much of it is there already.\n2. Leave out what the neighbours lend.\n3. Sort by shop.\n',
        mtimeMs: ago(75),
      },
      ...plants,
    ],
    events: [
      {
        id: 'shared-event-2',
        kind: 'note',
        status: 'done',
        title: 'Answers begin with the result',
        summary: 'You said so twice this week.',
        body: 'Answers begin with the **result** from now on, and give the reasons after it.',
        pages: ['How you like your answers'],
        atMs: ago(6),
      },
      {
        id: 'shared-event-1',
        kind: 'dream',
        status: 'done',
        title: 'Put the plants in order',
        summary: 'Merged 31 notes into 25 pages.',
        body: 'Notes about the same plant now share a page. Nothing was lost.',
        pages: ['Tomatoes', 'Beans', 'Carrots'],
        atMs: ago(30),
      },
    ],
    proposals: [
      {
        id: 'shared-1',
        kind: 'promote',
        status: 'pending',
        atMs: ago(5),
        action: 'Remember that the neighbours lend a ladder.',
        evidence: 'It came up in three conversations about the fence and the gutter.',
        writes: {
          path: 'reference/neighbours.md',
          group: 'reference',
          title: 'What the neighbours lend',
          text: 'A **ladder**, any day after five.\n',
        },
      },
    ],
  });

  // The failed dream is 9 hours old and `seenAt` lies 8 hours back, so `badge` gives 'none'; with
  // `seenAt` 10 hours back it would give 'failed'. The two proposals cover both kinds of change:
  // `project-1` only removes a page and `project-2` only writes one. What `project-1` removes must
  // equal the path of the old plan exactly, or accepting it would leave that page in place. The
  // litres in the beds table add up to the 36 in the note: 18 + 12 + 6.
  keep(join(home, PROJECT_FOLDER), {
    // So late that a new user doesn't see a red dot on the agent.
    seenAt: ago(8),
    pages: [
      {
        path: 'project/beds.md',
        group: 'project',
        title: 'The beds',
        description: 'What grows where, and how much water it needs.',
        text: '| Bed | Plant | Litres a week |\n|---|---|---|\n| 1 | Tomatoes | 18 |\n| 2 | Beans | 12 |\n| 3 | Carrots | 6 |\n\nThe south bed dries out first.\n',
        mtimeMs: ago(26),
      },
      {
        path: 'project/old-plan.md',
        group: 'project',
        title: 'The plan of last year',
        description: 'Four beds, one of them in the shade.',
        text: 'Four beds. The one in the shade was given up.\n',
        mtimeMs: ago(700),
      },
      {
        path: 'incidents/gauge.md',
        group: 'incidents',
        title: 'The rain gauge does not answer',
        description: 'Its battery is empty when the light is off.',
        text: 'When the gauge does not answer:\n\n1. Look whether its light is on.\n2. If not, change the **battery**.\n3. Don’t guess the rain: ask.\n',
        mtimeMs: ago(24),
      },
    ],
    events: [
      {
        id: 'project-event-2',
        kind: 'dream',
        status: 'failed',
        title: 'Last night’s dream failed',
        summary: 'The model did not answer in time.',
        body: 'The notes are kept, and will be part of the next dream.',
        pages: [],
        atMs: ago(9),
      },
      {
        id: 'project-event-1',
        kind: 'note',
        status: 'done',
        title: 'The beds need 36 litres a week',
        summary: 'Half of it goes to the tomatoes.',
        body: '',
        pages: ['The beds'],
        atMs: ago(26),
      },
    ],
    proposals: [
      {
        id: 'project-1',
        kind: 'stale',
        status: 'pending',
        atMs: ago(9),
        action: 'Forget the plan of last year.',
        evidence: 'There are three beds now, and nobody has looked at that page for a month.',
        removes: 'project/old-plan.md',
      },
      {
        id: 'project-2',
        kind: 'guard',
        status: 'pending',
        atMs: ago(20),
        action: 'Add the rule: water only in the evening.',
        evidence: 'You corrected this twice.',
        writes: {
          path: 'feedback/watering.md',
          group: 'feedback',
          title: 'When to water',
          text: 'Only in the **evening**, and never on the leaves.\n',
        },
      },
    ],
  });
}
