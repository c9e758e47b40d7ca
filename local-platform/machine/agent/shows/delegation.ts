/*
 * Hands work to others and tells the user what came of it. Three of the shows pass
 * `steps.delegate` a tool name, the input to show and a callback; the callback acts through its
 * own `helper` steps, and what it returns is the result of the call. The fourth starts a separate
 * thread through `steps.dispatch` and gives it no callback. The closing sentences are written here
 * and not taken from the returned results, so the two have to be kept in agreement.
 */
import type { Show } from '../show';

export const delegation: Show = {
  words: ['delegate', 'sub-agent', 'subagent', 'helper'],
  about: 'hands a task to a sub-agent with steps of its own',
  example: 'delegate something',
  async run(steps) {
    await steps.say('A helper can look that up for me.', { interim: true });
    // Inside the callback everything goes through `helper`, not `steps`; otherwise the thoughts
    // and tool calls would count as the main agent's own. The returned sentence ends the helper's
    // work.
    await steps.delegate(
      'Task',
      {
        description: 'Find the driest bed',
        prompt: 'Look through the beds and name the driest one.',
        subagent_type: 'general',
      },
      async (helper) => {
        await helper.think('I will compare the notes of all beds.');
        await helper.showTool('glob', { pattern: 'beds/*.md' }, 'beds/north.md\nbeds/south.md\nbeds/west.md');
        await helper.showTool('grep', { pattern: 'dry', path: 'beds' }, 'beds/south.md:4: dry since Tuesday');
        await helper.say('The south bed has been dry since Tuesday.');
        return 'The south bed is the driest.';
      },
    );
    await steps.say('My helper says: the **south bed** is the driest. I would water it first.');
  },
};

/** Works as the agent definition that the user named, or else as the first one. */
export const specialist: Show = {
  words: ['specialist', 'defined agent'],
  about: 'hands a task to one of the agents that are defined on this machine',
  example: 'let the specialist Gardener work',
  async run(steps, message) {
    const agents = steps.definedAgents();
    await steps.say(`I may ask ${agents.map(({ name }) => `**${name}**`).join(', ')}.`, { interim: true });
    const words = message.words.toLowerCase();
    const agent = agents.find(({ id, name }) => words.includes(id) || words.includes(name.toLowerCase()));
    const { id, name, instructions } = agent ?? agents[0] ?? { id: 'general', name: 'A helper' };
    await steps.delegate(
      'Task',
      { description: `Work as ${name}`, prompt: 'Say what you were told.', subagent_type: id },
      async (helper) => {
        await helper.say(instructions || 'I have no instructions.');
        return 'Done.';
      },
    );
    await steps.say(`${name} was told: ${instructions || 'nothing in particular'}`);
  },
};

/** The text after the word is the thread's task. */
export const dispatch: Show = {
  words: ['dispatch'],
  opensMessage: true,
  about: 'starts a thread that works on what you write, and reports back here',
  example: 'dispatch ask me something',
  async run(steps, message) {
    // “dispatch: ask me something” leaves “ask me something”. The word boundary keeps a longer
    // word such as “dispatcher” whole, and a bare “dispatch” leaves nothing, so the default task
    // is used.
    const task = message.words.trim().replace(/^dispatch\b[:\s]*/i, '') || 'ask me something';
    await steps.dispatch('Plan the spring beds', task);
    await steps.say('A thread of its own works on that now. It reports here when it is done.');
  },
};

/**
 * A task stands after those that it depends on. The run reports in the order of this list, so
 * moving “choose” above “soil” would have it finish before what it waits for. A task without
 * `depends_on` can start at once.
 */
const TASKS = [
  { id: 'measure', task: 'Measure the beds', said: 'The beds measure 4, 6 and 9 square metres.' },
  { id: 'soil', task: 'Test the soil', said: 'The south bed is sandy, the others are heavy.' },
  {
    id: 'choose',
    task: 'Choose the plants',
    depends_on: ['measure', 'soil'],
    said: 'Carrots for the sand, beans and kale for the rest.',
  },
  { id: 'draw', task: 'Draw the plan', depends_on: ['choose'], said: 'The plan is drawn.' },
  {
    id: 'shop',
    task: 'Write the shopping list',
    depends_on: ['choose'],
    said: 'Three bags of seeds, one of sand.',
  },
];

export const taskGraph: Show = {
  words: ['graph', 'task graph'],
  about: 'hands on tasks that wait for each other',
  example: 'draw a task graph',
  async run(steps) {
    // `said` is the helper's line and not part of a task, so it is taken out before the tasks
    // become the input of the tool.
    const tasks = TASKS.map(({ said, ...task }) => task);
    await steps.delegate('dispatch_task', { tasks }, async (helper) => {
      for (const { said } of TASKS) await helper.say(said);
      // Of the five tasks, “measure” and “soil” have no `depends_on`, so the result reports 5 in
      // total and 2 started.
      const started = tasks.filter(({ depends_on }) => !depends_on);
      return { total_tasks: tasks.length, root_tasks_started: started.length };
    });
    await steps.say('All tasks are done: the garden is **planned**, and the shopping list is written.');
  },
};
