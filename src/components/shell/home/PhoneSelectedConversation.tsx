import { type ReactNode, use } from 'react';
import { useIsCompactDisplay } from '@/components/chat/displayMode';
import { useSessionTopChrome } from '@/components/conversation/header/useSessionTopChrome';
import { ThreadSessionPage } from '@/components/conversation/page/ThreadSessionPage';
import { IconButton } from '@/components/ui/IconButton';
import { useFreshWobbas } from '@/components/wobba/useFreshWobbas';
import { useDocumentVisible, useScreenInFront } from '@/hooks/useScreenActive';
import { useWobbaSupported } from '@/sync/personas/useHomeMode';
import { useWobbaForMainThread, useWobbaMachineId } from '@/sync/personas/useWobbas';
import { t } from '@/text';
import { PhoneHomeDrawer, PhoneHomeDrawerContext } from './PhoneHomeDrawer';
import { PhoneWobbaDrawerButton } from './PhoneWobbaDrawerButton';

/** Shows any conversation as the phone's home. Outside the home of a persona, it renders its own drawer. */
export function PhoneSelectedConversation({ sessionId, notice }: { sessionId: string; notice?: ReactNode }) {
  const openDrawer = use(PhoneHomeDrawerContext);
  // If the app starts at this conversation, only this loads the personas, one of which it may belong to. This
  // also runs beneath the conversation's details.
  const machineId = useWobbaMachineId();
  const wobbaId = useWobbaForMainThread(sessionId)?.id;
  const supported = useWobbaSupported();
  const shown = useScreenInFront() ? { wobbaId, isRoot: false } : undefined;
  useFreshWobbas(machineId, useDocumentVisible() && supported, shown);
  // Over a persona's conversation, and over any conversation on a phone in landscape, the button needs a
  // background of its own.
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
