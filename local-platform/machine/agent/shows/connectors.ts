/** Connects other platforms and mounts them, as the prompts of the connectors page ask, and has messages come in. */
import { TEMPLATES } from '../../connectors';
import type { QuestionItem } from '../../questions';
import type { Show } from '../show';
import type { AgentSteps } from '../steps';

const HERE = 'This conversation';
const NEW_PERSONA = 'A new persona';

/** The connector that the words name by its id or its name; the longest match when there are several. */
function sourceIn(steps: AgentSteps, words: string): string | undefined {
  const { connectors } = steps;
  const spoken = words.toLowerCase();
  return connectors
    .ids()
    .filter((id) => [id, connectors.nameOf(id)].some((name) => spoken.includes(name.toLowerCase())))
    .sort((a, b) => b.length - a.length)[0];
}

/** Looks for the option of the command line first, then for the platform's name in the user's own words. */
function templateIn(words: string): string | undefined {
  // The option may be written with a space or an equals sign and with an opening quote:
  // `--template="doorbell"` yields `doorbell`. An id that is not among the templates is dropped,
  // and the search by display name decides.
  const requested = /--template[ =]["'`]?([\w-]+)/.exec(words)?.[1];
  const known = TEMPLATES.find(({ templateId }) => templateId === requested);
  const named = TEMPLATES.find(({ displayName }) => words.toLowerCase().includes(displayName.toLowerCase()));
  return (known ?? named)?.templateId;
}

/**
 * Asks on a card where the connector's messages shall go, and mounts it accordingly. The connector
 * must exist before this is called, since its name heads the card.
 */
async function offerMount(steps: AgentSteps, source: string): Promise<void> {
  const name = steps.connectors.nameOf(source);
  const where: QuestionItem = {
    id: 'mount',
    header: name,
    question: `Where shall the messages of “${name}” arrive?`,
    multiSelect: false,
    recommended: NEW_PERSONA,
    options: [
      { label: NEW_PERSONA, description: 'Only for this connector' },
      { label: HERE, description: 'Its messages wake me here' },
    ],
  };
  // The labels of the options come back as part of the choice ids, built as question id, equals
  // sign and label, for example `mount=A new persona`. Both constants are therefore used for the
  // options and for the checks below; changing a label in one place alone would break the match.
  const answer = await steps.askByCard({
    kind: 'question',
    title: where.question,
    fact: { questions: [where] },
  });
  // Without an answer the run ends silently, and the connector stays connected but is not mounted
  // here.
  if (!answer) return;
  const isHere = answer.choiceIds.includes(`mount=${HERE}`);
  if (!isHere && !answer.choiceIds.includes(`mount=${NEW_PERSONA}`)) {
    return steps.say(
      `“${name}” is connected. Until you choose where its messages go, it refuses what comes in.`,
    );
  }
  // The persona is created inside the condition, so choosing this conversation leaves no unused
  // persona behind.
  steps.connectors.mount(source, isHere ? steps.sessionId : steps.createPersona(name));
  await steps.say(
    `“${name}” now delivers to ${isHere ? 'this conversation' : 'a new persona of its own'}. Write \`an incoming message\` to see one arrive, or look at [all message sources](norvo://inbox/sources).`,
  );
}

export const connect: Show = {
  words: ['connect'],
  sign: /norvo-host-cli inbox|connect the neighbours/,
  about: 'connects a mail account, a team chat or a doorbell, whose messages then reach a conversation',
  example: 'connect the doorbell',
  async run(steps, { words }) {
    const { connectors } = steps;
    // This comes before the search for a known source, because the board has a connecting method
    // of its own and needs no template.
    if (/connect the neighbours/i.test(words)) return offerMount(steps, connectors.connectBoard());

    const source = sourceIn(steps, words);
    // A prompt with `inbox subscribe` asks for a new connector, so it skips this branch even when
    // its words name one that is already connected.
    if (source && !words.includes('inbox subscribe')) {
      connectors.pause(source, false);
      await steps.showTool('Bash', { command: `norvo-host-cli inbox resume ${source}` }, 'receiving');
      const isMounted = connectors.mounts().some((mount) => mount.source === source);
      // A connector that already has a mount is merely resumed. The question comes up again when
      // the prompt contains `inbox bind`, which lets the user move the messages elsewhere.
      if (!isMounted || words.includes('inbox bind')) return offerMount(steps, source);
      return steps.say(`“${connectors.nameOf(source)}” is receiving.`);
    }
    const template = templateIn(words) ?? 'doorbell';
    // The connector is made before the command is shown, because the command has to carry the id
    // that `connect` returns.
    const created = connectors.connect(template);
    const command = `norvo-host-cli inbox subscribe --template ${template} --id ${created}`;
    await steps.showTool('Bash', { command }, `${created} is receiving`);
    await offerMount(steps, created);
  },
};

export const incoming: Show = {
  words: ['incoming'],
  sign: /<external-source-event /,
  about: 'has a message come in through your newest connector, or through the one that you name',
  example: 'an incoming message',
  async run(steps, { words }) {
    const { connectors } = steps;
    const incomingFrom = /<external-source-event source="([^"]*)"/.exec(words)?.[1];
    // Words that already carry an event are answered, and no further message is made. The
    // comparison is with undefined because an empty `source=""` also matches and yields an empty
    // string.
    if (incomingFrom !== undefined) return steps.say(connectors.answerTo(incomingFrom));

    const mounted = new Set(connectors.mounts().map(({ source }) => source));
    const ids = connectors.ids();
    // A connector named in the words wins, then the last id that has a mount, then the last id of
    // all. The final step can pick one without a mount, so that the user hears below why its
    // message was refused.
    const source = sourceIn(steps, words) ?? ids.findLast((id) => mounted.has(id)) ?? ids.at(-1);
    if (!source) return steps.say('Nothing is connected. Write `connect the doorbell` first.');
    const name = connectors.nameOf(source);
    // The result is either one of the words `paused` and `refused` or a message; both words must
    // be ruled out before `deliver` gets it.
    const message = connectors.receive(source);
    if (message === 'paused') return steps.say(`“${name}” is paused, so nothing comes in.`);
    if (message === 'refused') {
      return steps.say(
        `“${name}” delivers to no conversation yet, so its message was refused. Write \`connect ${name}\` to choose one.`,
      );
    }
    steps.deliver(message);
    // An answer is given here only when the message was meant for this conversation. Otherwise the
    // user is told the place where it arrived.
    await steps.say(
      message.sessionId === steps.sessionId
        ? connectors.answerTo(source)
        : `A message from “${name}” has arrived in “${message.place}”.`,
    );
  },
};

/** Answers the prompt that the connectors page sends after a connector is deleted. */
export const botLeft: Show = {
  words: ['bot of a deleted connector'],
  sign: /former connector ID: /,
  about: 'looks for the bot that a deleted connector has left at its provider',
  example: 'find the bot of a deleted connector',
  async run(steps, { words }) {
    // The id ends at the first semicolon, so `external ID of the bot: beans;` yields `beans`.
    // Without the semicolon nothing matches, and the default name is used.
    const bot = /external ID of the bot: ([^;]+);/.exec(words)?.[1] ?? 'gardener-bot';
    await steps.showTool('Bash', { command: 'garden-chat bots list --read-only' }, `${bot}  active`);
    await steps.say(
      `The bot \`${bot}\` still exists. Its provider can stop it for a while or delete it for good. I change nothing before you have chosen.`,
    );
  },
};

/** Answers the prompt that the directory of public servers sends. */
export const mcpServer: Show = {
  words: ['mcp server'],
  sign: /mcp skill/,
  about: 'connects an MCP server from the public directory',
  example: 'add an MCP server',
  async run(steps, { words }) {
    // The quoted name after the request for a name takes precedence over the first quoted text
    // anywhere, since other text in the prompt may stand in the same brackets.
    const name = /名称请用「(.+?)」/.exec(words)?.[1] ?? /「(.+?)」/.exec(words)?.[1] ?? 'Garden almanac';
    // “Garden almanac” becomes `garden-almanac`. Each run of other characters turns into a single
    // hyphen, so one hyphen at most is left to cut at either end. A name without Latin letters or
    // digits shrinks to nothing and gets the id `server`.
    const id =
      name
        .toLowerCase()
        .replace(/[^a-z\d]+/g, '-')
        .replace(/^-|-$/g, '') || 'server';
    await steps.showTool('mcp', { action: 'add', name }, `${name}: 3 tools`);
    steps.addMcpServer(id, name);
    await steps.say(`“${name}” is among your MCP servers now, and a first call that only reads has worked.`);
  },
};
