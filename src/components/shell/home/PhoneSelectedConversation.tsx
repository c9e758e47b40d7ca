import { type ReactNode, use } from 'react';
import { useIsCompactDisplay } from '@/components/chat/compact/displayMode';
import { ThreadSessionPage } from '@/components/conversation/page/ThreadSessionPage';
import { IconButton } from '@/components/ui/IconButton';
import { useWobbaCapability } from '@/sync/personas/useHomeMode';
import { useWobbaMachineId } from '@/sync/personas/useWobbas';
import { t } from '@/text';
import { PhoneHomeDrawer, PhoneHomeDrawerContext } from './PhoneHomeDrawer';
import { PhoneWobbaDrawerButton } from './PhoneWobbaDrawerButton';
import { useFreshWobbas } from './useShownWobba';

/** Any conversation as the phone's home. Outside of the persona home it brings a drawer of its own. */
export function PhoneSelectedConversation({ sessionId, notice }: { sessionId: string; notice?: ReactNode }) {
  const openDrawer = use(PhoneHomeDrawerContext);
  // After a start at this conversation, nothing else would tell that it is a persona's.
  const machineId = useWobbaMachineId();
  useFreshWobbas(machineId, useWobbaCapability(machineId) === 'supported');
  // A persona's header floats, and its buttons bring a surface of their own.
  const isCompact = useIsCompactDisplay(sessionId);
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
        isCompact ? (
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
