import { type ReactNode, use } from 'react';
import { useIsCompactDisplay } from '@/components/chat/compact/displayMode';
import { useSessionTopChrome } from '@/components/conversation/header/useSessionTopChrome';
import { ThreadSessionPage } from '@/components/conversation/page/ThreadSessionPage';
import { IconButton } from '@/components/ui/IconButton';
import { useFreshWobbas } from '@/components/wobba/useFreshWobbas';
import { useDocumentVisible, useScreenInFront } from '@/hooks/useScreenActive';
import { useWobbaCapability } from '@/sync/personas/useHomeMode';
import { useWobbaForMainThread, useWobbaMachineId } from '@/sync/personas/useWobbas';
import { t } from '@/text';
import { PhoneHomeDrawer, PhoneHomeDrawerContext } from './PhoneHomeDrawer';
import { PhoneWobbaDrawerButton } from './PhoneWobbaDrawerButton';

/** Any conversation as the phone's home. Outside of the persona home it brings a drawer of its own. */
export function PhoneSelectedConversation({ sessionId, notice }: { sessionId: string; notice?: ReactNode }) {
  const openDrawer = use(PhoneHomeDrawerContext);
  // After a start at this conversation, nothing else would tell that it is a persona's. Its details may lie over it.
  const machineId = useWobbaMachineId();
  const wobbaId = useWobbaForMainThread(sessionId)?.id;
  const supported = useWobbaCapability(machineId) === 'supported';
  const shown = useScreenInFront() ? { wobbaId, isRoot: false } : undefined;
  useFreshWobbas(machineId, useDocumentVisible() && supported, shown);
  // Over a persona's conversation, and over any on a phone on its side, the button needs a surface of its own.
  const isCompact = useIsCompactDisplay(sessionId);
  const { showSessionHeader } = useSessionTopChrome(false);
  if (!openDrawer) {
    return (
      <PhoneHomeDrawer shows={sessionId}>
        <PhoneSelectedConversation sessionId={sessionId} />
      </PhoneHomeDrawer>
    );
  }
  return (
    <ThreadSessionPage
      key={sessionId}
      id={sessionId}
      statusStrip={notice}
      headerLeading={
        isCompact || !showSessionHeader ? (
          <PhoneWobbaDrawerButton mainThreadId={sessionId} onOpen={openDrawer} />
        ) : (
          <IconButton
            icon="menu-outline"
            size={24}
            label={t('i18nWobba.openSidebar')}
            hitSlop={12}
            onPress={openDrawer}
            testID="open-drawer"
          />
        )
      }
    />
  );
}
