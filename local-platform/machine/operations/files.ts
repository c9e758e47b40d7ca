/*
 * Gives clients access to files: reading, writing, listing, streaming and a few git commands that
 * only read. Paths are resolved through the machine's folder, relative to the session's working
 * folder or, for the workspace requests, to a given root. The handlers throw when they refuse
 * something, and a wrapper put around all of them at the end turns such errors into an answer with
 * success set to false. Several handlers are registered under two names and behave the same under
 * both.
 */
import { existsSync, mkdirSync, readFileSync, statSync, writeFileSync } from 'node:fs';
import { basename, dirname } from 'node:path';
import { z } from 'zod';
import { OperationError } from '../../contract';
import { describeFile, hashOfFile, listFiles, listFolder, mimeOf, readTree } from '../files/browse';
import { git, parseReadingCommand } from '../files/git';
import { type MachineParts, type Operation, type Operations, operation, sessionOperation } from './operation';

/**
 * The default limit, 32 MiB, for both reading and streaming. A client can pass another one.
 */
const INLINE_MAX_BYTES = 32 * 1024 * 1024;
const TREE_DEPTH = 3;
/**
 * Matches .git only as a whole path segment, with either slash and in any case: repo/.git and
 * repo/.GIT/config match, repo/.gitignore doesn't.
 */
const GIT_FOLDER = /[\\/]\.git([\\/]|$)/i;

const workspaceFields = { workspace_root: z.string().optional() };

/**
 * Refusals are the machine's own errors and those with a code, such as ENOENT from the file
 * system. Anything else counts as a programming error and is thrown on.
 */
const isRefusal = (error: unknown): error is Error =>
  error instanceof OperationError || (error instanceof Error && 'code' in error);

/** A file that can't be read is reported in the answer, not as a failed call. */
const answering =
  (run: Operation): Operation =>
  async (params, sessionId, isOwner) => {
    try {
      // The await is needed: a returned promise that rejects later would escape this catch.
      return await run(params, sessionId, isOwner);
    } catch (error) {
      if (isRefusal(error)) return { success: false, error: error.message };
      throw error;
    }
  };

export const fileOperations = ({ sessions, folder, relay }: MachineParts): Operations => {
  /** Resolves a path relative to the session's working folder. */
  const inSession = (sessionId: string, path: string) =>
    folder.resolve(path, sessions.view(sessionId).metadata.path);

  // Returns the path so that it can wrap a resolve call. The message names only the last part of
  // the path, not the whole location.
  const existing = (path: string) => {
    if (!existsSync(path)) throw new OperationError(`no such file: ${basename(path)}`);
    return path;
  };

  const readFile = sessionOperation(
    z.object({ path: z.string(), maxBytes: z.number().positive().default(INLINE_MAX_BYTES) }),
    (sessionId, { path, maxBytes }) => {
      const file = existing(inSession(sessionId, path));
      const { size } = statSync(file);
      // The size is checked before the content is loaded, and the answer includes it so that the
      // client can decide what to do.
      if (size > maxBytes) return { success: false, code: 'too_large', size, error: 'the file is too large' };
      return { success: true, content: readFileSync(file).toString('base64'), size };
    },
  );

  const listDirectory = sessionOperation(z.object({ path: z.string() }), (sessionId, { path }) => {
    // Entries get paths relative to the session's working folder, which '.' resolves to, even if
    // the listed directory lies deeper.
    const directory = existing(inSession(sessionId, path));
    return {
      success: true,
      entries: listFolder(directory, folder.relative(directory, inSession(sessionId, '.'))),
    };
  });

  const directoryTree = sessionOperation(
    z.object({ path: z.string(), maxDepth: z.number().default(TREE_DEPTH) }),
    (sessionId, { path, maxDepth }) => {
      const directory = existing(inSession(sessionId, path));
      const relativePath = folder.relative(directory, inSession(sessionId, '.'));
      // The directory itself is the root node, and its children are read down to maxDepth.
      const tree = {
        ...describeFile(directory, relativePath),
        children: readTree(directory, relativePath, maxDepth),
      };
      return { success: true, tree };
    },
  );

  const operations: Operations = {
    readFile,
    'session-read-file': readFile,
    listDirectory,
    'session-list-directory': listDirectory,
    getDirectoryTree: directoryTree,
    'session-get-directory-tree': directoryTree,

    writeFile: sessionOperation(
      z.object({ path: z.string(), content: z.string(), expectedHash: z.string().nullish() }),
      (sessionId, { path, content, expectedHash }) => {
        const file = inSession(sessionId, path);
        // A changed configuration could make git run a program that nobody has allowed.
        if (GIT_FOLDER.test(file)) throw new OperationError("a repository's own files are left to git");
        // Null stands for a file that doesn't exist yet, which the comparison below relies on.
        const hash = existsSync(file) ? hashOfFile(file) : null;
        // An absent expectedHash skips the check, null demands that the file doesn't exist, and a
        // string must equal the current hash. So null for an existing file is refused, and the
        // answer carries the current hash.
        if (expectedHash !== undefined && expectedHash !== hash) {
          return { success: false, error: 'the file has changed since it was read', hash };
        }
        // Nothing is awaited between the check and the write, so no other request of this process
        // can come in between.
        mkdirSync(dirname(file), { recursive: true });
        writeFileSync(file, Buffer.from(content, 'base64'));
        // The new hash lets the client send its next write without reading the file again.
        return { success: true, hash: hashOfFile(file) };
      },
    ),

    'session-file-stat': sessionOperation(z.object({ path: z.string() }), (sessionId, { path }) => {
      const file = existing(inSession(sessionId, path));
      const { size, mtimeMs } = statSync(file);
      return { success: true, size, mtimeMs, mime: mimeOf(file) };
    }),

    'session-file-stream-open': sessionOperation(
      z.object({ path: z.string(), maxBytes: z.number().positive().default(INLINE_MAX_BYTES) }),
      (sessionId, { path, maxBytes }) => {
        const file = existing(inSession(sessionId, path));
        const { size } = statSync(file);
        // Thrown here instead of returned, so the wrapper's answer has the message but no code or
        // size, unlike that of readFile.
        if (size > maxBytes) throw new OperationError('the file is too large');
        const mime = mimeOf(file);
        // The content isn't in the answer; the client fetches it from the relay's URL.
        return { success: true, url: relay(file, mime), size, mime };
      },
    ),

    ripgrep: sessionOperation(
      z.object({ args: z.array(z.string()), cwd: z.string().nullish() }),
      (sessionId, { args, cwd }) =>
        args.includes('--files')
          ? { success: true, stdout: listFiles(inSession(sessionId, cwd ?? '.')).join('\n') }
          : { success: false, error: 'this machine only lists files' },
    ),

    bash: sessionOperation(
      z.object({ command: z.string(), cwd: z.string().nullish() }),
      async (sessionId, { command, cwd }) => {
        // The whole command is parsed before any step runs, so a command with an unsupported part
        // has no effect at all.
        const steps = parseReadingCommand(command);
        if (!steps) throw new OperationError('this machine only runs commands that read a repository');
        const directory = inSession(sessionId, cwd ?? '.');
        let stdout = '';
        for (const step of steps) {
          if (step.kind === 'echo') {
            stdout += `${step.text}\n`;
            continue;
          }
          // Takes the arguments after '--'. For ['diff', '--', 'a.ts'] the index is 1, so the
          // slice starts at 2 and gives ['a.ts']. Without '--' the index is -1, the sum is 0, and
          // the length is used instead, which gives an empty list.
          const paths = step.args.slice(step.args.indexOf('--') + 1 || step.args.length);
          for (const path of paths) folder.resolve(path, directory);
          const result = await git(step.args, directory, folder.root);
          stdout += result.stdout;
          // The first failing step ends the command. stdout follows the spread so that it holds
          // the output of all steps so far, not just the last one.
          if (result.exitCode !== 0) return { success: false, ...result, stdout, error: result.stderr };
        }
        return { success: true, stdout, stderr: '', exitCode: 0 };
      },
    ),

    'workspace-list': operation(
      z.object({
        path: z.string().default('.'),
        include_hidden: z.boolean().default(false),
        limit: z.number().default(500),
        ...workspaceFields,
      }),
      ({ path, include_hidden, limit, workspace_root }) => {
        // These requests have no session, so the root comes from the request or is the machine's
        // own folder.
        const root = folder.resolve(workspace_root ?? '.');
        const directory = existing(folder.resolve(path, root));
        const relativePath = folder.relative(directory, root);
        const entries = listFolder(directory, relativePath, include_hidden);
        // With 620 entries and a limit of 500, the answer has 500 entries, hasMore is true and
        // total is 620.
        return {
          success: true,
          path: relativePath,
          entries: entries.slice(0, limit),
          hasMore: entries.length > limit,
          total: entries.length,
        };
      },
    ),

    'workspace-mkdir': operation(
      z.object({ path: z.string(), ...workspaceFields }),
      ({ path, workspace_root }) => {
        const absolutePath = folder.resolve(path, folder.resolve(workspace_root ?? '.'));
        // Creates missing parents too, and a folder that already exists is no error.
        mkdirSync(absolutePath, { recursive: true });
        return { success: true, absolutePath };
      },
    ),
  };

  // Wrapping at this one place covers each operation, so a new handler can simply throw.
  return Object.fromEntries(Object.entries(operations).map(([name, run]) => [name, answering(run)]));
};
