/** The machine's agent: it chooses what to show by the words of a message. */
import type { UserMessage } from '../messages';
import type { Goal } from '../sessionRecord';
import type { Show } from './show';
import { album } from './shows/album';
import { archive } from './shows/archive';
import { code, diagram, formula } from './shows/blocks';
import { command } from './shows/command';
import {
  approval,
  device,
  handover,
  irreversible,
  outbound,
  payment,
  pile,
  suggestion,
  verification,
} from './shows/confirmation';
import { botLeft, connect, incoming, mcpServer } from './shows/connectors';
import { oldVersion, ring, voiceCall } from './shows/conversation';
import { delegation, dispatch, specialist, taskGraph } from './shows/delegation';
import { disk } from './shows/disk';
import { diary, edit } from './shows/edit';
import { essay } from './shows/essay';
import { chatEvent, mail } from './shows/events';
import { failure } from './shows/failure';
import { files } from './shows/files';
import { heavy } from './shows/heavy';
import { idea } from './shows/ideas';
import { laptop } from './shows/laptop';
import { long } from './shows/long';
import { markdown } from './shows/markdown';
import { memory } from './shows/memory';
import { letter, reaction, share } from './shows/messages';
import { ownEntries } from './shows/ownEntries';
import { charts, panel } from './shows/panel';
import { picture } from './shows/picture';
import { chores, plan, proposal } from './shows/plan';
import { pluginLinks } from './shows/pluginLinks';
import { publicPage } from './shows/publicPage';
import { decision, interview, poll, question } from './shows/questions';
import { receivedFiles } from './shows/received';
import { rewrite } from './shows/rewrite';
import { samples } from './shows/samples';
import { browse, computer, screenshot } from './shows/screens';
import { search } from './shows/search';
import { pin, secret, secretElsewhere, severalSecrets, withdrawnSecret } from './shows/secrets';
import { projectPrompt, setup } from './shows/setup';
import { skills } from './shows/skills';
import { resource, surface, workbench } from './shows/surface';
import { errands, flow, reminder } from './shows/tasks';
import { thinking } from './shows/thinking';
import { tokens } from './shows/tokens';
import { hugeInputs, tools } from './shows/tools';
import { vault } from './shows/vault';
import { hostilePage, widget } from './shows/widget';
import { ActionBlocked, type AgentSteps, PACES } from './steps';

type Group = { name: string; shows: Show[]; note?: string };

/** `help` lists a group by its name. The first shows of each group are the ones to begin with. */
const GROUPS: Group[] = [
  {
    name: 'answers',
    shows: [markdown, charts, diagram, code, formula, thinking, picture, album, long, essay, heavy, failure],
    note: 'Add “slow” or “fast” to choose how quickly I write.',
  },
  {
    name: 'pages',
    shows: [surface, panel, widget, workbench, resource, hostilePage, publicPage, pluginLinks, ownEntries],
  },
  {
    name: 'questions',
    shows: [
      question,
      decision,
      payment,
      poll,
      interview,
      approval,
      outbound,
      irreversible,
      device,
      secret,
      pin,
      severalSecrets,
      withdrawnSecret,
      secretElsewhere,
      suggestion,
      handover,
      verification,
      pile,
    ],
  },
  {
    name: 'work',
    shows: [
      command,
      edit,
      diary,
      search,
      rewrite,
      files,
      samples,
      screenshot,
      browse,
      computer,
      tools,
      hugeInputs,
    ],
    note: 'Add “late” to be asked for permission only after you have seen what for.',
  },
  {
    name: 'tasks',
    shows: [
      plan,
      delegation,
      reminder,
      proposal,
      chores,
      dispatch,
      specialist,
      taskGraph,
      errands,
      flow,
      idea,
    ],
  },
  {
    name: 'messages',
    shows: [mail, letter, ring, voiceCall, chatEvent, share, reaction, connect, incoming, botLeft, mcpServer],
  },
  {
    name: 'settings',
    shows: [laptop, setup, memory, skills, vault, tokens, disk, archive, projectPrompt, oldVersion],
    note: 'Some things need no word. Press the microphone to dictate, the telephone to call me, and the name of the model to choose another. The settings hold **Model Configuration**, **Passwords & keys**, **Live assistant** and your balance. Calls and remote control need the practice rooms and screens of the page **/dev/controls**.',
  },
];

const SHOWS = GROUPS.flatMap(({ shows }) => shows);
/** So many let the list of groups fit a phone's screen. */
const FIRST_SHOWS = 2;

const HELP: Show = {
  words: ['help'],
  about: 'lists all this',
  example: 'help',
  run: (steps, { words }) => {
    const group = GROUPS.find(({ name }) => new RegExp(`\\b${name}\\b`, 'i').test(words));
    return steps.say(group ? helpWith(group) : overview());
  },
};

function overview(): string {
  return [
    'Write one of these to see what the app can show:',
    '',
    ...GROUPS.map(({ name, shows }) => {
      const examples = shows.slice(0, FIRST_SHOWS).map(({ example }) => `\`${example}\``);
      return `- **${name}**: ${examples.join(', ')}`;
    }),
    '',
    `There is more of each: write \`help ${GROUPS[0]?.name}\`, for example.`,
  ].join('\n');
}

const helpWith = ({ shows, note }: Group) =>
  [
    ...shows.map(({ words, about, example }) => `- **${words[0]}**: ${about} (\`${example}\`)`),
    ...(note ? ['', note] : []),
  ].join('\n');

const GREETING: Show = {
  words: [],
  about: '',
  example: '',
  run: (steps) =>
    steps.say(
      'Hello! I am only a stand-in, so I cannot answer that properly. But I can show you how answers look: ' +
        'write **help** for the list, or try `markdown`, `plan` or `run ls`.',
    ),
};

/** The position in the text at which a word calls the show, or -1. */
function calledAt({ words, opensMessage }: Show, text: string): number {
  const called = `(?:${words.join('|')})(?![\\w-])`;
  return text.search(new RegExp(opensMessage ? `^\\s*${called}` : `(?<![\\w-])${called}`, 'i'));
}

/** The show whose word comes first in the text. */
export function chooseShow(text: string): Show {
  const called = SHOWS.find(({ sign }) => sign?.test(text));
  if (called) return called;
  let chosen = GREETING;
  let first = Number.POSITIVE_INFINITY;
  for (const show of [...SHOWS, HELP]) {
    const at = calledAt(show, text);
    if (at >= 0 && at < first) {
      chosen = show;
      first = at;
    }
  }
  return chosen;
}

export async function answer(steps: AgentSteps, message: UserMessage): Promise<void> {
  steps.pace = paceOf(message.words);
  steps.asksLate = /\blate\b/i.test(message.words);
  const received = receivedFiles(message);
  if (received) await steps.say(received);
  const show = chooseShow(message.words);
  // The list of the files is answer enough when the message calls no show.
  if (received && show === GREETING) return;
  try {
    await show.run(steps, message);
  } catch (error) {
    if (!(error instanceof ActionBlocked)) throw error;
    await steps.say(error.message);
  }
}

function paceOf(text: string) {
  const pace = /\b(slow|fast)\b/i.exec(text)?.[1]?.toLowerCase();
  return pace === 'slow' ? PACES.slow : pace === 'fast' ? PACES.fast : PACES.normal;
}

/** Does one round of work towards a conversation's goal. */
export async function pursue(steps: AgentSteps, goal: Goal): Promise<void> {
  steps.pace = paceOf(goal.objective);
  await steps.think(`The goal is: ${goal.objective}. I take the next step towards it.`);
  await steps.showTool('memory', { action: 'save' }, 'Progress saved.');
  await steps.say(`I came a step closer to the goal: ${goal.objective}`);
}

const SUGGESTED = 3;

/** The messages to suggest next: the examples after the show that was just seen. */
export function suggestions(text: string): string[] {
  const seen = SHOWS.indexOf(chooseShow(text));
  return Array.from(
    { length: SUGGESTED },
    (_, step) => SHOWS[(seen + 1 + step) % SHOWS.length]?.example ?? '',
  );
}
