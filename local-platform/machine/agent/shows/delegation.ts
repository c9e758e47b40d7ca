import type { Show } from '../show';

export const delegation: Show = {
  words: ['delegate', 'sub-agent', 'subagent', 'helper'],
  about: 'hands a task to a sub-agent with steps of its own',
  example: 'delegate something',
  async run(steps) {
    await steps.say('A helper can look that up for me.', { interim: true });
    await steps.delegate(
      'Find the driest bed',
      'Look through the beds and name the driest one.',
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
