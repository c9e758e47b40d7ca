import { execFile } from 'node:child_process';
import { existsSync, realpathSync } from 'node:fs';
import { devNull } from 'node:os';
import { dirname } from 'node:path';
import { promisify } from 'node:util';
import { plainEnvironment, type ShellResult } from './shell';

const run = promisify(execFile);
const OUTPUT_MAX_BYTES = 8 * 1024 * 1024;
const TIME_LIMIT_MS = 10_000;

/** A repository's own settings may name programs. These options keep git from starting them while it reads. */
const WITHOUT_PROGRAMS = ['-c', 'core.fsmonitor=false', '-c', 'safe.bareRepository=explicit'];

/** Runs git without a shell, and without the personal settings of whoever uses this computer. */
export async function git(args: string[], cwd: string, home: string): Promise<ShellResult> {
  const env = plainEnvironment({
    // The machine's home may itself lie inside a repository, which git would find by looking upwards.
    GIT_CEILING_DIRECTORIES: dirname(home),
    GIT_CONFIG_GLOBAL: devNull,
    GIT_CONFIG_NOSYSTEM: '1',
    GIT_TERMINAL_PROMPT: '0',
    GIT_OPTIONAL_LOCKS: '0',
  });
  try {
    const options = { cwd, env, maxBuffer: OUTPUT_MAX_BYTES, timeout: TIME_LIMIT_MS };
    const { stdout, stderr } = await run('git', [...WITHOUT_PROGRAMS, ...args], options);
    return { stdout, stderr, exitCode: 0, note: null };
  } catch (error) {
    const { stdout = '', stderr = '', code } = error as { stdout?: string; stderr?: string; code?: unknown };
    return {
      stdout,
      stderr: stderr || String(error),
      exitCode: typeof code === 'number' ? code : -1,
      note: null,
    };
  }
}

/** The folders in which a repository is checked out, the main one first. */
export async function listWorktrees(cwd: string, home: string) {
  const { stdout } = await git(['worktree', 'list', '--porcelain'], cwd, home);
  const current = existsSync(cwd) ? realpathSync(cwd) : cwd;
  return stdout
    .split('\n\n')
    .map((entry) => ({
      path: /^worktree (.+)$/m.exec(entry)?.[1] ?? '',
      branch: /^branch refs\/heads\/(.+)$/m.exec(entry)?.[1],
    }))
    .filter(({ path }) => path)
    .map((tree, index) => ({ ...tree, isMain: index === 0, isCurrent: tree.path === current }));
}

const READING_COMMANDS = new Map([
  ['rev-parse', ['--is-inside-work-tree']],
  [
    'status',
    ['--porcelain=v2', '--branch', '--show-stash', '--untracked-files=normal', '--untracked-files=all'],
  ],
  ['diff', ['--cached', '--numstat', '--relative', '--no-ext-diff', 'HEAD']],
]);

export type ReadingCommand = { kind: 'git'; args: string[] } | { kind: 'echo'; text: string };

/** The words of each command, with quotes and backslashes read as a shell reads them. */
function commandWords(line: string): string[][] {
  const commands: string[][] = [[]];
  for (const part of line.match(/(?:'[^']*'|"[^"]*"|\\.|[^\s'"\\])+/g) ?? []) {
    if (part === '&&') commands.push([]);
    else commands.at(-1)?.push(part.replace(/'([^']*)'|"([^"]*)"|\\(.)/g, (_, a, b, c) => a ?? b ?? c));
  }
  return commands;
}

/**
 * Clients read the state of a repository with command lines. Only these lines are understood, joined by "&&", so that
 * no client can run anything else here. The agent's own commands are handled elsewhere and need permission.
 */
export function parseReadingCommand(command: string): ReadingCommand[] | null {
  const parsed = commandWords(command).map(([program, verb = '', ...rest]): ReadingCommand | null => {
    if (program === 'echo' && rest.length === 0) return { kind: 'echo', text: verb };
    const allowed = program === 'git' ? READING_COMMANDS.get(verb) : undefined;
    const end = rest.indexOf('--');
    const options = end < 0 ? rest : rest.slice(0, end);
    if (!allowed || !options.every((option) => allowed.includes(option))) return null;
    return { kind: 'git', args: [verb, ...rest] };
  });
  return parsed.every((part) => part !== null) ? parsed : null;
}
