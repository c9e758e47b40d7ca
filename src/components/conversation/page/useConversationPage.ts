/** The data that the header, the status strip and the body of a conversation's page share. */
import { useEffect, useState } from 'react';
import { useShallow } from 'zustand/react/shallow';
import { useIsCompactDisplay } from '@/components/chat/displayMode';
import { usePendingCount } from '@/components/decisions/WobbaPendingEntry';
import { useHostPluginPageForSlot } from '@/hooks/useHostPluginDeclarations';
import { hasLocalDaemon } from '@/platform/localDaemon';
import { isLocalMachineSession } from '@/sync/daemonTransport';
import type { HostPluginSlotPage } from '@/sync/hostPlugins/declared';
import { useProfileCapability } from '@/sync/personas/memory/useProfileCapability';
import { useWobbaForMainThread } from '@/sync/personas/useWobbas';
import type { WobbaRecord } from '@/sync/personas/wobbaRecords';
import type { Metadata } from '@/sync/session/sessionMetadata';
import { enginePort } from '@/sync/store/enginePort';
import { useDaemonSupports, useLocalMachineId } from '@/sync/store/machineHooks';
import { useStorage } from '@/sync/store/storage';
import { WORK_ITEMS_CAPABILITY } from '@/sync/tasks/workItemRecords';
import { useDreamBadge } from '../detail/useDreamBadge';
import type { WobbaMemoryBadge } from '../header/WobbaGlassRight';
import { hasWidePermissions } from './pageModel';
import { type PageDetails, usePageDetails } from './usePageDetails';

export type ConversationPage = {
  sessionId: string;
  /** Null until the session has loaded. */
  metadata: Metadata | null;
  isOnline: boolean;
  hasWidePermissions: boolean;
  machineId: string | undefined;
  /** Whether the conversation runs on this computer. */
  isLocal: boolean;
  /** Whether the page has the compact style of a persona. */
  isCompact: boolean;
  /** The persona whose main conversation this is. */
  wobba: WobbaRecord | null;
  pendingCount: number;
  /** Null if the page has no detail panel. */
  details: PageDetails | null;
  /** Whether the panel has a tab for the persona's memory. */
  hasMemoryTab: boolean;
  /** Whether the machine's memory plugin doesn't support personas. */
  lacksProfiles: boolean;
  /** The page of a plugin that shows the memory. */
  memoryPage: (HostPluginSlotPage & { isShown: boolean; show: (shown: boolean) => void }) | null;
  memoryBadge: WobbaMemoryBadge;
};

export function useConversationPage(
  sessionId: string,
  { paneMode, wobbaName }: { paneMode: boolean; wobbaName: string | undefined },
): ConversationPage {
  // Selects only the fields that the page shows, since others change with every turn of the agent.
  const session = useStorage(
    useShallow(({ sessions }) => {
      const { metadata = null, presence, permissionMode } = sessions.get(sessionId) ?? {};
      return { metadata, isOnline: presence === 'online', permissionMode };
    }),
  );
  const { metadata, isOnline } = session;
  const { machineId, path } = metadata ?? {};
  useEffect(() => enginePort.ensureLocalMachineId(), []);
  const isLocal = isLocalMachineSession({
    sessionMachineId: machineId,
    localMachineId: useLocalMachineId(),
    hasLocalDaemon: hasLocalDaemon(),
  });

  const wobba = useWobbaForMainThread(sessionId);
  const hasDetails = !!machineId && !paneMode;
  const capability = useProfileCapability(machineId, !!wobba && !paneMode);
  const hasMemoryTab = hasDetails && !!wobba && capability === 'yes';

  const keepsWorkItems = useDaemonSupports(machineId, WORK_ITEMS_CAPABILITY);
  const details = usePageDetails({
    sessionId,
    machineId,
    takesLandings: hasDetails && (!wobba || keepsWorkItems),
  });

  const slotPage = useHostPluginPageForSlot(machineId, 'chat-header-memory', path);
  const [isMemoryShown, showMemory] = useState(false);
  const memoryBadge = useDreamBadge(
    machineId,
    path,
    !!slotPage || hasMemoryTab,
    isMemoryShown || details.isOpen,
  );

  return {
    sessionId,
    metadata,
    isOnline,
    hasWidePermissions: hasWidePermissions(session.permissionMode ?? metadata?.permissionMode),
    machineId,
    isLocal,
    isCompact: useIsCompactDisplay(sessionId, wobbaName),
    wobba,
    pendingCount: usePendingCount(sessionId, wobba ? undefined : machineId),
    details: hasDetails ? details : null,
    hasMemoryTab,
    lacksProfiles: capability === 'no',
    memoryPage: slotPage && !paneMode ? { ...slotPage, isShown: isMemoryShown, show: showMemory } : null,
    memoryBadge,
  };
}
