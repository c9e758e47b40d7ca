import type { Show } from '../show';

/** The user's command line, without the word before it and the code mark around it. */
export function commandIn(words: string): string {
  const line = words.trim().replace(/^run\b[:\s]*/i, '');
  return /^(`{1,3})(?:\w*\n)?([\s\S]*?)\n?\1$/.exec(line)?.[2]?.trim() ?? line.trim();
}

export const command: Show = {
  words: ['run'],
  opensMessage: true,
  about: 'runs the command you write, in its own folder, after asking you',
  example: 'run git log --oneline',
  async run(steps, message) {
    const line = commandIn(message.words);
    if (!line) {
      await steps.say('Write the command behind the word, for example `run ls -la`.');
      return;
    }
    await steps.say('I would like to run this in my folder:', { interim: true });
    const { isError, denied } = await steps.runCommand(line);
    if (denied !== undefined) {
      await steps.say(denied ? `I left it. You said: “${denied}”` : 'I left it, as you wish.');
      return;
    }
    await steps.say(isError ? 'The command failed; its output is above.' : 'Done. The output is above.');
  },
};
