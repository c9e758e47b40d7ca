import { useCallback } from 'react';
import { encodePathParam } from '@/components/fileCards/filePathParam';
import { resolveOutputFilePath } from '@/components/fileCards/outputFiles';
import { registerSessionPathGroup } from '@/components/fileCards/previewGroups';
import { usePreviewPush } from '@/components/fileCards/previewPush';
import { sessionFileHref } from '@/components/fileCards/previewRoutes';
import { isLocalMachineTarget } from '@/sync/machines/localMachineTarget';
import { useLocalMachineId } from '@/sync/store/machineHooks';
import { useSessionHomeDir } from '@/sync/store/sessionHooks';
import { useStorage } from '@/sync/store/storage';

/** Resolves the paths of files that a session's messages mention, and opens their preview. */
export function useSessionFiles(sessionId: string) {
  const workspacePath = useStorage(({ sessions }) => sessions.get(sessionId)?.metadata?.path);
  const machineId = useStorage(({ sessions }) => sessions.get(sessionId)?.metadata?.machineId);
  const homeDir = useSessionHomeDir(sessionId);
  const localMachineId = useLocalMachineId();
  const push = usePreviewPush();
  // When these functions change, the finished parts of an answer render again.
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
    /** Whether the files are on this device. */
    isLocal: isLocalMachineTarget(machineId, localMachineId),
    resolve,
    /** The preview can page through `allPaths`. */
    preview,
  };
}
