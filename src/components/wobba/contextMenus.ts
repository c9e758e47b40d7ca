/** The context menus of a persona, a folder of threads, and a thread. They are built when they open. */

import { revealInFileManagerLabel } from '@/components/fileCards/localFileMenu';
import { notePlace } from '@/components/navigation/notePlace';
import type { ContextMenuEntry } from '@/components/ui/menu/contextMenu';
import { runAction, runEdit } from '@/hooks/useAction';
import { Modal } from '@/modal';
import {
  machineSetSessionName,
  machineSetSessionPinned,
  machineSetSessionRead,
} from '@/sync/ops/sessionEdits';
import { sessionArchive } from '@/sync/ops/sessionLifecycle';
import type { WobbaRecord } from '@/sync/personas/wobbaRecords';
import { isExternalProjectWobba } from '@/sync/personas/workspaces/locationLabels';
import { GENERAL_WORKSPACE_LABEL } from '@/sync/personas/workspaces/workspaceRoots';
import { t } from '@/text';
import { PresentationFailure } from '@/text/presentationFailure';
import { copyTextToClipboard } from '@/utils/copyTextToClipboard';
import { forkThreadOrAlert } from './threads/forkThread';
import {
  canOpenDirectoryOnCurrentDevice,
  copyWorkspacePathWithToast,
  revealWorkspaceDirectory,
} from './workspaceDirectory';

type Id = string | null | undefined;
type Here = { machineId: Id; localMachineId?: Id };

/** Names of the group of threads without a common folder. Older machines use the second one. */
const GENERAL_LABELS: readonly string[] = [GENERAL_WORKSPACE_LABEL, '通用 / 无特定目录'];

export function buildWobbaRowContextMenu({
  wobba,
  homeDir,
  machineId,
  localMachineId,
  canDelete,
  onDelete,
}: Here & {
  wobba: Pick<WobbaRecord, 'isDefault' | 'workdir' | 'mainThreadId'>;
  homeDir?: string | null;
  canDelete: boolean;
  onDelete?: () => unknown;
}): ContextMenuEntry[] {
  const { mainThreadId } = wobba;
  // An empty string stands for "no folder to offer" and drops both folder entries. That covers a
  // persona without a folder and one whose folder doesn't count as an external project.
  const workdir = isExternalProjectWobba(wobba, homeDir) ? (wobba.workdir ?? '').trim() : '';
  const entries: ContextMenuEntry[] = [];
  // Revealing needs the folder to be reachable from this device. Copying needs only the text of
  // the path, so it is also offered for a folder on another machine.
  if (workdir && canOpenDirectoryOnCurrentDevice({ machineId, localMachineId })) {
    entries.push(revealEntry({ machineId, path: workdir }));
  }
  if (workdir) entries.push(copyWorkdirEntry(workdir));
  if (mainThreadId) {
    entries.push(markUnreadEntry(() => markThreadUnread(mainThreadId, machineId)));
  }
  if (canDelete && onDelete) {
    addSeparator(entries, 'sep-delete');
    entries.push({
      key: 'delete',
      label: t('wobbaDelete.menu'),
      icon: 'trash-outline',
      destructive: true,
      onSelect: onDelete,
    });
  }
  return entries;
}

export function buildRepoHeaderContextMenu({
  machineId,
  localMachineId,
  repoOpenPath,
  repoLabel,
  repoExists,
  onArchiveProject,
}: Here & {
  repoOpenPath: string | null | undefined;
  repoLabel: string;
  /** False if the folder no longer exists. */
  repoExists: boolean | null | undefined;
  onArchiveProject?: () => unknown;
}): ContextMenuEntry[] {
  const openPath = (repoOpenPath ?? '').trim();
  const label = repoLabel.trim();
  // Without a path the label is copied in its place, unless it is one of the names of the general
  // group. With no path, 'garden' gives 'garden', while '通用 / 无特定目录' gives an empty string and so
  // no entry.
  const copyPath = openPath || (GENERAL_LABELS.includes(label) ? '' : label);
  const entries: ContextMenuEntry[] = [];
  // Uses `openPath` and not `copyPath`: a label that stands in for the path can be copied, but it
  // isn't opened as a folder.
  if (openPath && canOpenDirectoryOnCurrentDevice({ machineId, localMachineId })) {
    entries.push(revealEntry({ machineId, path: openPath, exists: repoExists }));
  }
  if (copyPath) entries.push(copyWorkdirEntry(copyPath));
  if (onArchiveProject) {
    addSeparator(entries, 'sep-archive');
    entries.push({
      key: 'archive-project',
      label: t('thread.archiveProjectAction'),
      icon: 'archive-outline',
      onSelect: onArchiveProject,
    });
  }
  return entries;
}

/**
 * A callback replaces the default action of its entry. The entry is then also shown if the ids for the
 * default action are missing.
 */
export type ThreadMenuInput = Here & {
  threadId: Id;
  threadTitle: Id;
  pinned: boolean;
  rawThreadWorkdir: Id;
  /** False if the folder no longer exists. */
  workdirExists: boolean | null | undefined;
  /** The folder of the group that lists the thread. */
  fallbackOpenPath: Id;
  /** Set if the thread runs on another machine than its persona. */
  threadMachine: Id;
  onPin?: (pinned: boolean) => unknown;
  onRename?: () => unknown;
  onMarkUnread?: () => unknown;
  onContinueInNewChat?: () => unknown;
  onArchive?: () => unknown;
  /**
   * Unlike the callbacks above, this one and `onAfterArchive` replace nothing. They belong to the
   * default actions, so they have no effect if `onContinueInNewChat` or `onArchive` is given.
   */
  onNavigateToSession?: (sessionId: string) => unknown;
  onAfterArchive?: () => unknown;
};

/**
 * Works in two steps. First it finds the action of each entry, or a falsy value if there is none;
 * then it adds the entries that have one, in the order in which the menu shows them.
 */
export function buildThreadWorkspaceContextMenu(input: ThreadMenuInput): ContextMenuEntry[] {
  const { pinned, localMachineId, threadMachine, workdirExists } = input;
  // Ids and paths are trimmed first, so a blank one counts as missing in all the checks below.
  const threadId = input.threadId?.trim() ?? '';
  const machineId = input.machineId?.trim() ?? '';
  const title = input.threadTitle?.trim() ?? '';
  // Pinning, renaming and continuing send both ids, so their default actions need both. Marking as
  // unread and archiving do with the thread's id.
  const isOnMachine = threadId !== '' && machineId !== '';
  // The group's folder isn't used for a thread that runs on another machine. With no folder of its
  // own and a group at '/home/u/garden', a thread gets that path; with `threadMachine` set to
  // 'server' it gets an empty one, and both folder entries are left out.
  const groupPath = threadMachine?.trim() ? '' : (input.fallbackOpenPath?.trim() ?? '');
  // `||` and not `??`, so that a blank folder also falls back to the one of the group.
  const openPath = input.rawThreadWorkdir?.trim() || groupPath;

  // `??` lets a given callback win even if the ids are missing. Otherwise `&&` yields either the
  // default action or a falsy value, and the entry is skipped. The actions below follow the same
  // pattern.
  const pin =
    input.onPin ??
    (isOnMachine && ((next) => runEdit(() => machineSetSessionPinned(threadId, next, machineId))));
  const rename = input.onRename ?? (isOnMachine && (() => renameThread(machineId, threadId, title)));
  const markUnread = input.onMarkUnread ?? (threadId && (() => markThreadUnread(threadId, machineId)));
  const goOn =
    input.onContinueInNewChat ??
    (isOnMachine && (() => continueThread(machineId, threadId, title, input.onNavigateToSession)));
  const archive = input.onArchive ?? (threadId && (() => archiveThread(threadId, input.onAfterArchive)));

  const entries: ContextMenuEntry[] = [];
  if (pin) {
    entries.push({
      key: 'pin',
      label: pinned ? t('thread.unpinAction') : t('thread.pinAction'),
      icon: pinned ? 'remove-circle-outline' : 'pin-outline',
      // Passes the state to change to, not the present one: a pinned thread calls `pin(false)`.
      onSelect: () => pin(!pinned),
    });
  }
  if (rename) {
    entries.push({
      key: 'rename',
      label: t('thread.renameAction'),
      icon: 'pencil-outline',
      onSelect: rename,
    });
  }
  if (markUnread) entries.push(markUnreadEntry(markUnread));
  if (openPath && canOpenDirectoryOnCurrentDevice({ machineId, localMachineId, threadMachine })) {
    entries.push(revealEntry({ machineId, path: openPath, exists: workdirExists }));
  }
  if (openPath) entries.push(copyWorkdirEntry(openPath));
  if (threadId) {
    entries.push({
      key: 'copy-session-id',
      label: t('thread.copySessionIdAction'),
      icon: 'copy-outline',
      onSelect: () => copyTextToClipboard(threadId),
    });
  }
  if (goOn) {
    addSeparator(entries, 'sep-continue');
    entries.push({
      key: 'continue-in-new-chat',
      label: t('thread.continueInNewChatAction'),
      icon: 'git-branch-outline',
      onSelect: goOn,
    });
  }
  if (archive) {
    addSeparator(entries, 'sep-archive');
    entries.push({
      key: 'archive',
      label: t('thread.archiveAction'),
      icon: 'archive-outline',
      onSelect: archive,
    });
  }
  return entries;
}

async function renameThread(machineId: string, threadId: string, title: string): Promise<void> {
  const answer = await Modal.prompt(t('thread.renameAction'), undefined, { defaultValue: title });
  const name = answer?.trim();
  // Nothing is saved if the prompt is cancelled, the name is blank or it hasn't changed. `title`
  // was trimmed by the caller, so added spaces alone don't count as a change.
  if (name && name !== title) await saveThreadName(threadId, name, machineId);
}

/** The rows show the new name at once, and the old one again if the machine refuses it. */
export async function saveThreadName(threadId: string, name: string, machineId: string): Promise<void> {
  await runAction(async () => {
    const isSaved = await machineSetSessionName(threadId, name, machineId);
    // A refusal arrives as a plain false. Throwing turns it into a failure that `runAction` can
    // see, like a request that throws.
    if (!isSaved) throw new PresentationFailure('thread.renameFailed', { name });
  });
}

async function continueThread(
  machineId: string,
  threadId: string,
  title: string,
  open: ThreadMenuInput['onNavigateToSession'],
): Promise<void> {
  // Without a title the options stay empty, so that no continuation is named after an empty
  // string.
  const options = title ? { title: t('i18nSession.continuation', { title }) } : {};
  // The place has to be noted before the wait. If the user has gone elsewhere by the time the new
  // session exists, it is kept but not opened.
  const isHere = notePlace();
  const session = await forkThreadOrAlert(machineId, threadId, options);
  if (session && isHere()) await open?.(session.id);
}

async function archiveThread(threadId: string, onDone: ThreadMenuInput['onAfterArchive']): Promise<void> {
  await runAction(() => sessionArchive(threadId), {
    failureTitle: t('sessionInfo.failedToArchiveSession'),
    onDone,
  });
}

/**
 * Adds nothing to an empty menu, so that no menu begins with a separator. Call it just before
 * adding the entry that it sets apart, or the menu could end with one.
 */
function addSeparator(entries: ContextMenuEntry[], key: string): void {
  if (entries.length > 0) entries.push({ type: 'separator', key });
}

function markThreadUnread(threadId: string, machineId: Id): Promise<boolean> {
  // The false marks the thread as not read. `||` also turns an empty machine id into null, which
  // is what the thread menu passes if it has no machine.
  return runEdit(() => machineSetSessionRead(threadId, false, null, machineId || null));
}

function markUnreadEntry(onSelect: () => unknown): ContextMenuEntry {
  return { key: 'mark-unread', label: t('thread.markUnreadAction'), icon: 'ellipse-outline', onSelect };
}

/**
 * Only an `exists` of exactly false disables the entry. Null or undefined means that it isn't
 * known, and the entry stays usable; a persona's menu passes no value at all.
 */
function revealEntry(place: {
  machineId: Id;
  path: string;
  exists?: boolean | null | undefined;
}): ContextMenuEntry {
  return {
    key: 'reveal',
    label: revealInFileManagerLabel(),
    icon: 'folder-open-outline',
    disabled: place.exists === false,
    onSelect: () => revealWorkspaceDirectory(place),
  };
}

function copyWorkdirEntry(path: string): ContextMenuEntry {
  return {
    key: 'copy-workdir',
    label: t('thread.copyWorkdirAction'),
    icon: 'copy-outline',
    onSelect: () => copyWorkspacePathWithToast(path),
  };
}
