/*
 * Runs shell commands for tool calls and keeps each one reachable by its call id until its shell
 * has ended. A line first goes through the vault, and what comes back is started as a shell whose
 * output, elapsed time and questions flow to the call's update function. The promise of the call
 * settles when the shell ends or when the user moves the command to the background, and updates
 * stop at that moment. Answering, moving and closing all work through closures stored in one
 * shared map.
 */
import { OperationError } from '../contract';
import type { RunningCall, ToolOutcome } from './agent/steps';
import { type ShellResult, startShell } from './files/shell';
import type { BackgroundWork } from './tasks/background';
import type { LentCommand, Vault } from './vault';

type Command = {
  /** The id of the question that the command asks. Null once it is answered. */
  questionId: string | null;
  answer: (line: string) => void;
  leave: () => void;
  end: () => void;
  /** Set once the command runs in the background. */
  noteEnd?: (status: 'completed' | 'failed' | 'cancelled') => void;
};

type Place = { sessionId: string; cwd: string; home: string };

const REPORT_OUTPUT_EVERY_MS = 1000;

/**
 * The running shell commands, by the id of their call. The user can answer their questions, and move them to the
 * background.
 */
export class Commands {
  /**
   * An entry outlives the outcome of its call: a command in the background stays here until its
   * shell ends, so close still reaches it.
   */
  #running = new Map<string, Command>();

  constructor(
    private readonly background: BackgroundWork,
    private readonly vault: Vault,
  ) {}

  /** Resolves when the command has ended or was moved to the background. */
  run(line: string, call: RunningCall, place: Place): Promise<ToolOutcome> {
    // Only a failed lend becomes an error outcome here, since the second handler of then does not
    // see failures of #start.
    return this.vault.lend(line).then(
      (lent) => this.#start(line, lent, call, place),
      (error: Error) => ({ output: error.message, isError: true }),
    );
  }

  #start(
    line: string,
    { command: lentLine, values: secrets }: LentCommand,
    { id, signal, update }: RunningCall,
    place: Place,
  ): Promise<ToolOutcome> {
    // The command has its own controller, because settle detaches it from the call's signal. After
    // that, the background's stop and close can still end it.
    const ended = new AbortController();
    const end = () => ended.abort();
    signal.addEventListener('abort', end);
    const startedAt = Date.now();
    let reportedAt = startedAt;
    let stdout = '';
    let isWatched = true;
    const report = (more: Record<string, unknown> = {}) => {
      if (!isWatched) return;
      reportedAt = Date.now();
      update({ stdout, elapsedTimeSeconds: Math.round((reportedAt - startedAt) / 1000), ...more });
    };

    return new Promise((resolve) => {
      const settle = (outcome: ToolOutcome) => {
        isWatched = false;
        signal.removeEventListener('abort', end);
        resolve(outcome);
      };
      const shell = startShell(lentLine, {
        ...place,
        secrets,
        signal: ended.signal,
        onOutput(soFar) {
          stdout = soFar;
          // Output that comes sooner is kept in stdout and goes out with a later report.
          if (Date.now() - reportedAt >= REPORT_OUTPUT_EVERY_MS) report();
        },
        onQuestion(prompt) {
          // The length tells questions of one call apart once output has grown: call c1 asking
          // after 42 characters gets c1:42.
          command.questionId = `${id}:${stdout.length}`;
          report({ terminalInteraction: { prompt, requestId: command.questionId } });
        },
      });
      const command: Command = {
        questionId: null,
        answer(text) {
          // Cleared before typing, so that a question which follows the answer at once keeps its
          // new id.
          command.questionId = null;
          report({ terminalInteraction: null });
          shell.type(text);
        },
        leave: () => {
          // The title shows the line as it was before the vault lent anything to it.
          command.noteEnd = this.background.begin({
            id,
            kind: 'tool_background_task',
            sessionId: place.sessionId,
            threadId: null,
            title: line,
            stop: end,
          });
          settle({ output: { stdout: `${stdout}\nIt goes on in the background.`.trim(), stderr: '' } });
        },
        end,
      };
      this.#running.set(id, command);
      void shell.result.then((result) => {
        this.#running.delete(id);
        // Ending on request wins over the exit code, whatever the shell returned.
        command.noteEnd?.(
          ended.signal.aborted ? 'cancelled' : result.exitCode === 0 ? 'completed' : 'failed',
        );
        // Without effect after leave, as a promise settles only once.
        settle(outcomeOf(result));
      });
    });
  }

  answer(questionId: string, line: string): void {
    const asking = [...this.#running.values()].find((command) => command.questionId === questionId);
    if (!asking) throw new OperationError('no command waits for this answer');
    asking.answer(line);
  }

  toBackground(callId: string): void {
    const command = this.#running.get(callId);
    if (!command) throw new OperationError('the command has ended');
    command.leave();
  }

  close(): void {
    for (const { end } of this.#running.values()) end();
  }
}

function outcomeOf({ stdout, stderr, exitCode, note }: ShellResult): ToolOutcome {
  if (exitCode === 0 && !note) return { output: { stdout, stderr } };
  // With stdout "a", empty stderr, exit code 2 and no note, the output is "a" and "Exit code 2" on
  // two lines.
  const output = [stdout, stderr, note ?? `Exit code ${exitCode}`].filter(Boolean).join('\n');
  return { output, isError: true };
}
