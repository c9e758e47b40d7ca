/** What the header, the status strip and the body of a conversation's page have in common. */
import { useEffect, useState } from 'react';
import { useShallow } from 'zustand/react/shallow';
import { useIsCompactDisplay } from '@/components/chat/compact/displayMode';
import { usePendingCount } from '@/components/decisions/WobbaPendingEntry';
import type { WobbaMemoryBadge } from '@/components/wobba/WobbaGlassRight';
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
import { hasWidePermissions } from './pageModel';
import { type PageDetails, usePageDetails } from './usePageDetails';

export type ConversationPage = {
  sessionId: string;
  /** Null until the session is there. */
  metadata: Metadata | null;
  isOnline: boolean;
  hasWidePermissions: boolean;
  machineId: string | undefined;
  /** It runs on the computer that this app runs on. */
  isLocal: boolean;
  /** Shown in a persona's style. */
  isCompact: boolean;
  /** The persona whose own conversation this is. */
  wobba: WobbaRecord | null;
  pendingCount: number;
  /** Null where there is no detail panel to open. */
  details: PageDetails | null;
  /** The panel has the persona's memory. */
  hasMemoryTab: boolean;
  /** The machine's memory knows no personas. */
  lacksProfiles: boolean;
  /** A plugin's page for the memory. */
  memoryPage: (HostPluginSlotPage & { isShown: boolean; show: (shown: boolean) => void }) | null;
  memoryBadge: WobbaMemoryBadge;
};

export function useConversationPage(
  sessionId: string,
  { paneMode, wobbaName }: { paneMode: boolean; wobbaName: string | undefined },
): ConversationPage {
  // Only what the page shows: the rest of a session's record changes with every turn of its agent.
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
