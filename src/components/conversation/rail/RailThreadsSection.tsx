/** The threads of a conversation, unless the sidebar already lists them. */

import { useConversationRelations } from '@/components/navigation/conversationRelations';
import { useWobbaDesktopShellState } from '@/components/wobba/desktop/desktopShellState';
import { useMessageTouches } from '@/components/wobba/threads/useMessageTouches';
import { WobbaRailThreads, type WobbaRailThreadsProps } from '@/components/wobba/threads/WobbaRailThreads';
import {
  useWobbaForMainThread,
  useWobbaMachineId,
  useWobbaTouchedWorkspaces,
} from '@/sync/personas/useWobbas';
import { useWobbaStore } from '@/sync/personas/wobbaStore';
import { useLocalMachineId } from '@/sync/store/machineHooks';
import { useSessionHomeDir } from '@/sync/store/sessionHooks';
import { useStorage } from '@/sync/store/storage';
import { t } from '@/text';
import { Section } from './RailSection';

/** Part of the path of a persona's own folder, which isn't a project. */
const HOST_FOLDER = '/.norvo';

export function RailThreadsSection({ sessionId }: { sessionId: string }) {
  const { threads, open, wobbaId } = useConversationRelations(sessionId);
  const wobba = useWobbaForMainThread(sessionId);
  const isKnown = useWobbaStore(({ threadsByWobba }) => !wobbaId || threadsByWobba.has(wobbaId));
  const { wobbaShell, settingsRoute, collapsed } = useWobbaDesktopShellState();
  const ownMachineId = useStorage(({ sessions }) => sessions.get(sessionId)?.metadata?.machineId);
  const shownMachineId = useWobbaMachineId();
  const machineId = ownMachineId || shownMachineId;
  const touchedWorkspaces = useWobbaTouchedWorkspaces(machineId, wobbaId);

  const isInSidebar = !!wobbaId && wobbaShell && !settingsRoute && !collapsed;
  const hasProject = !!wobba?.workdir && !wobba.isDefault && !wobba.workdir.includes(HOST_FOLDER);
  if (isInSidebar || (threads.length === 0 && touchedWorkspaces.length === 0 && !hasProject)) return null;
  return (
    <Section
      title={t('sessionRail.threads')}
      icon="git-branch-outline"
      trailing={isKnown ? threads.length : undefined}
      trailingTestID="session-rail-threads-count"
      testID="session-rail-progress-threads"
    >
      <Threads
        sessionId={sessionId}
        wobba={wobba}
        threads={threads}
        touchedWorkspaces={touchedWorkspaces}
        machineId={machineId}
        onOpen={open}
      />
    </Section>
  );
}

function Threads({
  sessionId,
  ...list
}: Pick<WobbaRailThreadsProps, 'wobba' | 'threads' | 'touchedWorkspaces' | 'machineId' | 'onOpen'> & {
  sessionId: string;
}) {
  const path = useStorage(({ sessions }) => sessions.get(sessionId)?.metadata?.path);
  const homeDir = useSessionHomeDir(sessionId);
  const localMachineId = useLocalMachineId();
  const messageTouches = useMessageTouches(sessionId, list.wobba?.workdir || path, homeDir);
  return (
    <WobbaRailThreads
      {...list}
      messageTouches={messageTouches}
      sessionWorkdir={path}
      homeDir={homeDir}
      localMachineId={localMachineId}
    />
  );
}
