/** The folders in which a persona has worked itself, read from what its tools have written. */
import { asJsonObject } from '@/utils/json';
import { trimmedField } from '@/utils/trimmedField';
import type { DisplayMessage, ToolCall, ToolCallMessage } from '../../transcript/reducer/reducerTypes';
import type { TouchedWorkspace } from '../wobbaRecords';
import { foldWorkspaceHome, isInternalOrNoiseWorkspacePath, withoutEnd } from './workspaceRoots';

export type { TouchedWorkspace };

type Path = string | null | undefined;
type FilePlace = { dir: string; fileName: string; fullPath: string };
/** The key is the folder as seen from the home directory. */
type Touch = { key: string; folder: string; file?: string };
type TouchTime = { lastTouchedAtMs: number; lastFile?: string | null };

const WRITING_TOOLS: ReadonlySet<string> = new Set(['edit', 'write', 'multi_edit', 'notebookedit']);
const ABSOLUTE_PATH = /^(?:\/|~\/|[A-Za-z]:[\\/])/;
/** Where people keep their projects: each is a folder in one of these. */
const CONTAINER_FOLDERS: ReadonlySet<string> = new Set([
  'workspace',
  'workspaces',
  'projects',
  'repos',
  'code',
  'src',
  'dev',
  'github',
  'gitlab',
  'work',
  'documents',
  'desktop',
  'movies',
  'downloads',
  'pictures',
  'music',
]);

/** Null for a file directly in the root, and for a relative path whose folder isn't known. */
export function resolvePossiblyRelativeFile(path: string, baseDir?: Path): FilePlace | null {
  const file = path.trim();
  if (ABSOLUTE_PATH.test(file)) return placeOf(file);
  const base = baseDir?.trim();
  return file && base ? placeOf(`${withoutEnd(base)}/${file.replace(/^\.\//, '')}`) : null;
}

/** The folder in which the agent worked, if the file lies in it; else the project that the path suggests. */
export function inferWorkspaceDirFromFileDir(fileDir: string, baseDir?: Path, homeDir?: Path): string {
  const dir = withoutEnd(fileDir);
  const base = withoutEnd(baseDir ?? '');
  const isInBase = dir === base || dir.startsWith(`${base}/`);
  if (isInBase && !isInternalOrNoiseWorkspacePath(base, homeDir)) return base;

  const folded = foldWorkspaceHome(dir, homeDir);
  const [first, second] = folded.startsWith('~/') ? folded.slice(2).split('/').filter(Boolean) : [];
  if (!first) return dir;
  const home = dir.slice(0, dir.length - folded.length + 1);
  return second && CONTAINER_FOLDERS.has(first.toLowerCase())
    ? `${home}/${first}/${second}`
    : `${home}/${first}`;
}

/** Newest first. The fallback directory is where tools work that name no folder. */
export function extractTouchedWorkspacesFromMessages(
  messages: readonly DisplayMessage[] | null | undefined,
  fallbackDir?: Path,
  homeDir?: Path,
): TouchedWorkspace[] {
  const touched = new Map<string, TouchedWorkspace>();
  const place = JSON.stringify([fallbackDir, homeDir]);
  for (const message of messages ?? []) {
    if (message.kind !== 'tool-call') continue;
    for (const { key, folder, file } of rememberedTouches(message, place, fallbackDir, homeDir)) {
      const current = touched.get(key);
      const touch = { lastFile: file, lastTouchedAtMs: message.createdAt };
      touched.set(key, {
        repoRoot: current?.repoRoot ?? folder,
        touchCount: (current?.touchCount ?? 0) + 1,
        exists: true,
        ...(current ? newestTouch(current, touch) : touch),
      });
    }
  }
  return [...touched.values()].sort((a, b) => b.lastTouchedAtMs - a.lastTouchedAtMs);
}

/** The file is that of the later touch, unless that one names none. */
export function newestTouch(current: TouchTime, next: TouchTime) {
  const [newer, older] = next.lastTouchedAtMs >= current.lastTouchedAtMs ? [next, current] : [current, next];
  return {
    lastTouchedAtMs: newer.lastTouchedAtMs,
    lastFile: newer.lastFile || older.lastFile || undefined,
  };
}

/** Cached because a long conversation is read again with each new message. */
const known = new WeakMap<ToolCallMessage, { place: string; touches: readonly Touch[] }>();

function rememberedTouches(
  message: ToolCallMessage,
  place: string,
  fallbackDir: Path,
  homeDir: Path,
): readonly Touch[] {
  const cached = known.get(message);
  if (cached?.place === place) return cached.touches;
  const touches = touchesOf(message.tool, fallbackDir, homeDir);
  known.set(message, { place, touches });
  return touches;
}

function touchesOf({ name, input }: ToolCall, fallbackDir: Path, homeDir: Path): Touch[] {
  const tool = name.toLowerCase();
  const workdir = trimmedField(input, 'workdir');
  const baseDir = workdir ?? trimmedField(input, 'cwd') ?? fallbackDir;

  const touch = (dir: string, file?: string): Touch[] => {
    const folder = withoutEnd(dir);
    return isInternalOrNoiseWorkspacePath(folder, homeDir)
      ? []
      : [{ key: foldWorkspaceHome(folder, homeDir), folder, file }];
  };
  const written = (path: string): Touch[] => {
    const place = resolvePossiblyRelativeFile(path, baseDir);
    if (!place) return [];
    const folder = inferWorkspaceDirFromFileDir(place.dir, baseDir, homeDir);
    const isInside = place.fullPath.startsWith(`${folder}/`);
    return touch(folder, isInside ? place.fullPath.slice(folder.length + 1) : place.fileName);
  };

  if (WRITING_TOOLS.has(tool)) {
    return written(
      trimmedField(input, 'file_path') ??
        trimmedField(input, 'filePath') ??
        trimmedField(input, 'path') ??
        '',
    );
  }
  if (tool !== 'shell') return [];
  const { output_files: files } = asJsonObject(input);
  return [
    ...(workdir ? touch(workdir) : []),
    ...(Array.isArray(files) ? files : []).flatMap((file) => (typeof file === 'string' ? written(file) : [])),
  ];
}

function placeOf(path: string): FilePlace | null {
  const fullPath = withoutEnd(path);
  const end = Math.max(fullPath.lastIndexOf('/'), fullPath.lastIndexOf('\\'));
  return end > 0 ? { dir: fullPath.slice(0, end), fileName: fullPath.slice(end + 1), fullPath } : null;
}
