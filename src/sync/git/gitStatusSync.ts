/** Keeps the git status of the folders of open conversations fresh, with one loop for each project. */
import { InvalidateSync } from '../engine/invalidateSync';
import { type CommandResult, sessionBash } from '../ops/sessionFiles';
import type { GitStatus } from '../projects/gitStatus';
import { projectIdOf } from '../projects/projects';
import { storage } from '../store/storage';
import {
  getCurrentBranchV2,
  getStatusCountsV2,
  getTrackingInfoV2,
  isDirtyV2,
  parseStatusSummaryV2,
} from './gitStatusParser';
import { mergeDiffSummaries, parseNumStat } from './numStatParser';

const PROBE_TIMEOUT_MS = 5_000;
const READ_TIMEOUT_MS = 10_000;

type RunCommand = typeof sessionBash;

export class GitStatusSync {
  /** By project. */
  private readonly loops = new Map<string, InvalidateSync>();
  /**
   * The session that asked last comes last. The commands run through it, since the others of its project may be asleep or
   * archived.
   */
  private readonly projectBySession = new Map<string, string>();

  constructor(private readonly run: RunCommand) {}

  /** Null while the session's machine or folder is not known. */
  getProjectKeyForSession(sessionId: string): string | null {
    return projectIdOf(storage.getState().sessions.get(sessionId));
  }

  /** Registers the session: from now on `invalidate` reads its project's status again. */
  getSync(sessionId: string): InvalidateSync {
    const project = this.getProjectKeyForSession(sessionId);
    if (project === null) return new InvalidateSync(async () => {});
    // It may have moved to another folder.
    if (this.projectBySession.get(sessionId) !== project) this.stop(sessionId);
    this.moveToEnd(sessionId, project);
    const existing = this.loops.get(project);
    if (existing) return existing;
    const loop = new InvalidateSync(async () => {
      const isHere = (id: string) => this.getProjectKeyForSession(id) === project;
      const asking = [...this.projectBySession.keys()].findLast(isHere);
      if (asking !== undefined) await this.fetchGitStatusForProject(asking, project);
    });
    this.loops.set(project, loop);
    return loop;
  }

  /** Does nothing for a session that is not registered. */
  invalidate(sessionId: string): void {
    const project = this.projectBySession.get(sessionId);
    if (project === undefined) return;
    this.moveToEnd(sessionId, project);
    this.loops.get(project)?.invalidate();
  }

  stop(sessionId: string): void {
    const project = this.projectBySession.get(sessionId);
    if (project === undefined) return;
    this.projectBySession.delete(sessionId);
    if ([...this.projectBySession.values()].includes(project)) return;
    this.loops.get(project)?.stop();
    this.loops.delete(project);
  }

  private moveToEnd(sessionId: string, project: string): void {
    this.projectBySession.delete(sessionId);
    this.projectBySession.set(sessionId, project);
  }

  /** Keeps the current status when git fails. */
  async fetchGitStatusForProject(sessionId: string, project: string): Promise<void> {
    const cwd = storage.getState().sessions.get(sessionId)?.metadata?.path;
    if (!cwd) return;
    const run = (command: string, timeout = READ_TIMEOUT_MS) =>
      this.run(sessionId, { command, cwd, timeout });
    const apply = (status: GitStatus | null) => {
      // The session may have left the folder while git was at work.
      if (this.getProjectKeyForSession(sessionId) !== project) return;
      storage.getState().applyGitStatus(sessionId, status);
    };

    const probe = await run('git rev-parse --is-inside-work-tree', PROBE_TIMEOUT_MS);
    if (!probe.success || probe.exitCode !== 0) return apply(null);
    const status = await run('git status --porcelain=v2 --branch --show-stash --untracked-files=normal');
    if (!status.success) return;
    const unstaged = outputOf(await run('git diff --numstat'));
    const staged = outputOf(await run('git diff --cached --numstat'));
    apply(parseGitStatusV2(status.stdout, unstaged, staged));
  }
}

export const gitStatusSync = new GitStatusSync(sessionBash);

export function parseGitStatusV2(statusText: string, unstagedNumstat = '', stagedNumstat = ''): GitStatus {
  const summary = parseStatusSummaryV2(statusText);
  const counts = getStatusCountsV2(summary);
  const tracking = getTrackingInfoV2(summary);
  const lines = mergeDiffSummaries(parseNumStat(stagedNumstat), parseNumStat(unstagedNumstat));
  const linesAdded = lines.stagedAdded + lines.unstagedAdded;
  const linesRemoved = lines.stagedRemoved + lines.unstagedRemoved;
  return {
    branch: getCurrentBranchV2(summary),
    isDirty: isDirtyV2(summary),
    modifiedCount: counts.modified,
    untrackedCount: counts.untracked,
    stagedCount: counts.staged,
    stagedLinesAdded: lines.stagedAdded,
    stagedLinesRemoved: lines.stagedRemoved,
    unstagedLinesAdded: lines.unstagedAdded,
    unstagedLinesRemoved: lines.unstagedRemoved,
    linesAdded,
    linesRemoved,
    linesChanged: linesAdded + linesRemoved,
    lastUpdatedAt: Date.now(),
    upstreamBranch: summary.branch.upstream ?? null,
    aheadCount: tracking?.ahead,
    behindCount: tracking?.behind,
    stashCount: summary.stashCount,
  };
}

function outputOf({ success, stdout }: CommandResult): string {
  return success ? stdout : '';
}
