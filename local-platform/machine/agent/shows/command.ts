import { runShell } from '../../files/shell';
import type { Show } from '../show';
import type { AgentSteps, ToolOutcome } from '../steps';

const TELL_OUTPUT_EVERY_MS = 1000;

/** The user's own command line; the word before it and a code mark around it don't belong to it. */
export function commandIn(words: string): string {
  const line = words.trim().replace(/^run\b[:\s]*/i, '');
  return /^(`{1,3})(?:\w*\n)?([\s\S]*?)\n?\1$/.exec(line)?.[2]?.trim() ?? line.trim();
}

/** Runs a real command in the conversation's folder, once the user has allowed it. */
function callShell(steps: AgentSteps, command: string): Promise<ToolOutcome> {
  return steps.callTool('Bash', { command }, 'once', async ({ input, signal, tell }) => {
    const startedAt = steps.now();
    let toldAt = startedAt;
    const edited = input && typeof input === 'object' && 'command' in input ? String(input.command) : command;
    const { stdout, stderr, exitCode, note } = await runShell(edited, {
      cwd: steps.workdir,
      home: steps.home,
      signal,
      onOutput(soFar) {
        if (steps.now() - toldAt < TELL_OUTPUT_EVERY_MS) return;
        toldAt = steps.now();
        tell({ stdout: soFar, elapsedTimeSeconds: Math.round((toldAt - startedAt) / 1000) });
      },
    });
    if (exitCode === 0 && !note) return { output: { stdout, stderr } };
    return {
      output: [stdout, stderr, note ?? `Exit code ${exitCode}`].filter(Boolean).join('\n'),
      isError: true,
    };
  });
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
    const { isError, denied } = await callShell(steps, line);
    if (denied !== undefined) {
      await steps.say(denied ? `I left it. You said: “${denied}”` : 'I left it, as you wish.');
      return;
    }
    await steps.say(isError ? 'The command failed; its output is above.' : 'Done. The output is above.');
  },
};
