/** Shows the working directories of personas and threads in this computer's file manager, or copies their paths. */
import { showToast } from '@/components/ui/toast/toast';
import { revealInFileManager } from '@/platform/openWith';
import { machineOpenDirectory } from '@/sync/ops/sessionLifecycle';
import { t } from '@/text';
import { copyTextToClipboard } from '@/utils/copyTextToClipboard';
import { failureText } from '@/utils/errorText';
import { isTauri } from '@/utils/tauri';

type Id = string | null | undefined;

/** These notices are the same in every language. */
const NO_DIRECTORY = { title: '无法打开目录', message: '未找到有效的本地目录路径' };
const DIRECTORY_GONE = '目录已不存在';
const OPENING_FAILED = '打开目录失败';
const COPYING_FAILED = '复制失败';

/** A directory can be opened only on the computer that contains it. */
export function canOpenDirectoryOnCurrentDevice({
  machineId,
  localMachineId,
  threadMachine,
}: {
  machineId: Id;
  localMachineId: Id;
  /** Set if the thread runs on another machine than its persona. */
  threadMachine?: Id;
}): boolean {
  return (
    isTauri() && !threadMachine?.trim() && !!machineId && (!localMachineId || localMachineId === machineId)
  );
}

export async function revealWorkspaceDirectory(place: { machineId: Id; path: Id }): Promise<void> {
  const path = place.path?.trim();
  if (!isTauri() || !path) return;
  try {
    await revealInFileManager(path);
  } catch {
    await openWorkspaceDirectorySafe({ machineId: place.machineId, path });
  }
}

/** Returns whether the machine has opened it. If not, the user has been informed. */
export async function openWorkspaceDirectorySafe(place: { machineId: Id; path: Id }): Promise<boolean> {
  const path = place.path?.trim();
  if (!isTauri() || !place.machineId || !path) {
    showToast({ type: 'error', ...NO_DIRECTORY, durationMs: 2800 });
    return false;
  }
  const fail = (title: string, message: string) => {
    showToast({ type: 'error', title, message, durationMs: 3200 });
    return false;
  };
  try {
    const { success, exists, error } = await machineOpenDirectory(place.machineId, path);
    if (success === true) return true;
    return exists === false ? fail(DIRECTORY_GONE, path) : fail(OPENING_FAILED, error || path);
  } catch (error) {
    return fail(OPENING_FAILED, failureText(error, path));
  }
}

export async function copyWorkspacePathWithToast(
  written: string,
  title = t('contextMenu.pathCopied'),
): Promise<void> {
  const path = written.trim();
  if (!path) return;
  if ((await copyTextToClipboard(path)) === 'copied') showToast({ title, message: path, durationMs: 2400 });
  else showToast({ type: 'error', title: COPYING_FAILED, message: path, durationMs: 2600 });
}
