import { useCallback } from 'react';
import { encodePathParam } from '@/components/tools/filePathParam';
import { resolveOutputFilePath } from '@/components/tools/outputFiles';
import { isLocalMachineTarget } from '@/sync/machines/localMachineTarget';
import { useLocalMachineId } from '@/sync/store/machineHooks';
import { useSessionHomeDir } from '@/sync/store/sessionHooks';
import { useStorage } from '@/sync/store/storage';
import { registerSessionPathGroup } from './previewGroups';
import { usePreviewPush } from './previewPush';
import { sessionFileHref } from './previewRoutes';

/** Where the files lie that a session's messages name, and the way to their preview. */
export function useSessionFiles(sessionId: string) {
  const workspacePath = useStorage(({ sessions }) => sessions.get(sessionId)?.metadata?.path);
  const machineId = useStorage(({ sessions }) => sessions.get(sessionId)?.metadata?.machineId);
  const homeDir = useSessionHomeDir(sessionId);
  const localMachineId = useLocalMachineId();
  const push = usePreviewPush();
  // Parts of an answer that stand already are drawn again when these change.
  const resolve = useCallback(
    (path: string) => resolveOutputFilePath(path, workspacePath, homeDir) ?? path,
    [workspacePath, homeDir],
  );
  const preview = useCallback(
    (path: string, allPaths?: readonly string[]) => {
      const group = allPaths && registerSessionPathGroup(sessionId, allPaths.map(resolve));
      push(sessionFileHref(sessionId, encodePathParam(resolve(path)), group));
    },
    [sessionId, resolve, push],
  );

  return {
    workspacePath,
    homeDir,
    /** They lie on this device. */
    isLocal: isLocalMachineTarget(machineId, localMachineId),
    resolve,
    /** The preview can page through `allPaths`. */
    preview,
  };
}
