import { spawn } from 'node:child_process';

export type ShellResult = { stdout: string; stderr: string; exitCode: number; note: string | null };

/** The environment of a command. Of this process's own variables, it contains only the path to programs. */
export const plainEnvironment = (more: Record<string, string>): NodeJS.ProcessEnv => ({
  PATH: process.env.PATH,
  LANG: 'C.UTF-8',
  NODE_ENV: 'development',
  ...more,
});

type ShellOptions = {
  cwd: string;
  home: string;
  /** Variables of the environment, whose values the output must not contain. */
  secrets: Record<string, string>;
  signal: AbortSignal;
  /** Called with the output so far, whenever there is more. */
  onOutput: (stdout: string) => void;
  /** Called with an unfinished line after which the command pauses, as programs do that wait for an answer. */
  onQuestion: (question: string) => void;
};

export type RunningShell = {
  result: Promise<ShellResult>;
  /** Sends a line to the command's standard input. */
  type: (line: string) => void;
};

/** Measured in real time, whatever clock the machine uses. */
const COMMAND_MAX_MS = 120_000;
const OUTPUT_MAX_CHARS = 200_000;
const QUESTION_AFTER_MS = 300;

/** Runs a command line. The command ends with all its children when it is stopped or takes too long. */
export function startShell(
  command: string,
  { cwd, home, secrets, signal, onOutput, onQuestion }: ShellOptions,
): RunningShell {
  const ownGroup = process.platform !== 'win32';
  const child = spawn(command, {
    shell: true,
    cwd,
    detached: ownGroup,
    env: plainEnvironment({ HOME: home, TERM: 'dumb', ...secrets }),
  });
  // It is no error of ours when a command has closed its input.
  child.stdin.on('error', () => {});

  const result = new Promise<ShellResult>((resolve) => {
    const output = { stdout: '', stderr: '' };
    let note: string | null = null;

    const end = (reason: string) => {
      note = reason;
      try {
        if (ownGroup && child.pid !== undefined) process.kill(-child.pid, 'SIGKILL');
        else child.kill('SIGKILL');
      } catch {
        // The command has just ended by itself.
      }
    };
    const stop = () => end('Stopped');
    const timer = setTimeout(() => end(`Ended after ${COMMAND_MAX_MS / 1000} seconds`), COMMAND_MAX_MS);
    signal.addEventListener('abort', stop, { once: true });

    let questionTimer: NodeJS.Timeout | undefined;
    const collect = (stream: 'stdout' | 'stderr') => (text: string) => {
      const soFar = Object.values(secrets).reduce(hide, output[stream] + text);
      output[stream] = soFar.slice(0, OUTPUT_MAX_CHARS);
      if (stream === 'stderr') return;
      onOutput(output.stdout);
      clearTimeout(questionTimer);
      const question = output.stdout.slice(output.stdout.lastIndexOf('\n') + 1).trim();
      if (question) questionTimer = setTimeout(() => onQuestion(question), QUESTION_AFTER_MS);
    };
    child.stdout.setEncoding('utf8').on('data', collect('stdout'));
    child.stderr.setEncoding('utf8').on('data', collect('stderr'));

    const settle = (exitCode: number) => {
      clearTimeout(timer);
      clearTimeout(questionTimer);
      signal.removeEventListener('abort', stop);
      resolve({ ...output, exitCode, note });
    };
    child.on('error', (error) => {
      note = error.message;
      settle(-1);
    });
    child.on('close', (code) => settle(code ?? -1));
  });
  return { result, type: (line) => void child.stdin.write(`${line}\n`) };
}

function hide(text: string, secret: string): string {
  return secret ? text.replaceAll(secret, '••••••') : text;
}
