import { OperationError } from '../contract';
import type { RunningCall, ToolOutcome } from './agent/steps';
import { type ShellResult, startShell } from './files/shell';
import type { BackgroundWork } from './tasks/background';

type Command = {
  /** Null once it is answered. */
  questionId: string | null;
  answer: (line: string) => void;
  leave: () => void;
  end: () => void;
  /** Given once it goes on in the background. */
  noteEnd?: (status: 'completed' | 'failed' | 'cancelled') => void;
};

const TELL_OUTPUT_EVERY_MS = 1000;

/** The shell commands under way, by the id of their call. The user can answer them, and let the agent go on without them. */
export class Commands {
  #running = new Map<string, Command>();

  constructor(private readonly background: BackgroundWork) {}

  /** Settles when the command has ended or was left to run by itself. */
  run(
    line: string,
    { id, signal, tell }: RunningCall,
    place: { sessionId: string; cwd: string; home: string },
  ): Promise<ToolOutcome> {
    const ended = new AbortController();
    const end = () => ended.abort();
    signal.addEventListener('abort', end);
    const startedAt = Date.now();
    let toldAt = startedAt;
    let stdout = '';
    let isWatched = true;
    const tellMore = (more: Record<string, unknown> = {}) => {
      if (!isWatched) return;
      toldAt = Date.now();
      tell({ stdout, elapsedTimeSeconds: Math.round((toldAt - startedAt) / 1000), ...more });
    };

    return new Promise((resolve) => {
      const settle = (outcome: ToolOutcome) => {
        isWatched = false;
        signal.removeEventListener('abort', end);
        resolve(outcome);
      };
      const shell = startShell(line, {
        ...place,
        signal: ended.signal,
        onOutput(soFar) {
          stdout = soFar;
          if (Date.now() - toldAt >= TELL_OUTPUT_EVERY_MS) tellMore();
        },
        onQuestion(prompt) {
          command.questionId = `${id}:${stdout.length}`;
          tellMore({ terminalInteraction: { prompt, requestId: command.questionId } });
        },
      });
      const command: Command = {
        questionId: null,
        answer(text) {
          command.questionId = null;
          tellMore({ terminalInteraction: null });
          shell.type(text);
        },
        leave: () => {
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
        command.noteEnd?.(
          ended.signal.aborted ? 'cancelled' : result.exitCode === 0 ? 'completed' : 'failed',
        );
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
  const output = [stdout, stderr, note ?? `Exit code ${exitCode}`].filter(Boolean).join('\n');
  return { output, isError: true };
}
