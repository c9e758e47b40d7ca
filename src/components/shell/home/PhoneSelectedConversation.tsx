import { type ReactNode, use } from 'react';
import { StyleSheet } from 'react-native-unistyles';
import { ThreadSessionPage } from '@/components/conversation/page/ThreadSessionPage';
import { IconButton } from '@/components/ui/IconButton';
import { GLASS_CONTROL_SIZE } from '@/components/wobba/glassMetrics';
import { useLeaveClosedThread } from '@/components/wobba/threads/useLeaveClosedThread';
import { useFreshWobbas } from '@/components/wobba/useFreshWobbas';
import { useWobbaOwningSession } from '@/components/wobba/useWobbaAvatarState';
import { useDocumentVisible, useScreenInFront } from '@/hooks/useScreenActive';
import { useWobbaSupported } from '@/sync/personas/useHomeMode';
import { useWobbaMachineId } from '@/sync/personas/useWobbas';
import { t } from '@/text';
import { PhoneHomeDrawer, PhoneHomeDrawerContext } from './PhoneHomeDrawer';
import { useCurrentWobba } from './useShownWobba';

/** Shows any conversation as the phone's home. Outside the home of a persona, it renders its own drawer. */
export function PhoneSelectedConversation({ sessionId, notice }: { sessionId: string; notice?: ReactNode }) {
  const openDrawer = use(PhoneHomeDrawerContext);
  // If the app starts at this conversation, only this loads the personas, one of which it may belong to. This
  // also runs beneath the conversation's details.
  const machineId = useWobbaMachineId();
  const wobbaId = useWobbaOwningSession(sessionId)?.id ?? null;
  const supported = useWobbaSupported();
  const shown = useScreenInFront() ? { wobbaId, isRoot: false } : undefined;
  useFreshWobbas(machineId, useDocumentVisible() && supported, shown);
  useCurrentWobba(machineId, wobbaId);
  // The drawer contains this component once more.
  useLeaveClosedThread(openDrawer ? sessionId : '');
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
        <IconButton
          icon="menu-outline"
          size={24}
          label={t('i18nWobba.openSidebar')}
          hitSlop={12}
          onPress={openDrawer}
          style={styles.button}
          testID="open-drawer"
        />
      }
    />
  );
}

const styles = StyleSheet.create({
  // In a persona's header, the other controls are this high.
  button: { height: GLASS_CONTROL_SIZE },
});
