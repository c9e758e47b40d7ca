import { router } from 'expo-router';
import { type ReactNode, use, useEffect, useEffectEvent } from 'react';
import { StyleSheet } from 'react-native-unistyles';
import { ThreadSessionPage } from '@/components/conversation/page/ThreadSessionPage';
import { keepEntry } from '@/components/navigation/backTrail';
import { IconButton } from '@/components/ui/IconButton';
import { GLASS_CONTROL_SIZE } from '@/components/wobba/glassMetrics';
import { threadClosed } from '@/components/wobba/threads/threadActions';
import { useFreshWobbas } from '@/components/wobba/useFreshWobbas';
import { useWobbaOwningSession } from '@/components/wobba/useWobbaAvatarState';
import { useDocumentVisible, useScreenInFront } from '@/hooks/useScreenActive';
import { useWobbaSupported } from '@/sync/personas/useHomeMode';
import { useWobbaForMainThread, useWobbaMachineId } from '@/sync/personas/useWobbas';
import { t } from '@/text';
import { PhoneHomeDrawer, PhoneHomeDrawerContext } from './PhoneHomeDrawer';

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
  useLeaveClosedThread(sessionId, !!openDrawer);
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

/** Shows the persona's main conversation in place of a thread that was archived in the drawer. */
function useLeaveClosedThread(threadId: string, isShown: boolean): void {
  const owner = useWobbaOwningSession(threadId);
  const leave = useEffectEvent(() =>
    keepEntry(() => {
      const session = owner && !owner.isDefault ? owner.mainThreadId : '';
      router.dismissTo({ pathname: '/', params: { session } });
      return 'dismissTo';
    }),
  );
  useEffect(
    () => (isShown ? threadClosed.subscribe(threadId, () => void leave()) : undefined),
    [threadId, isShown],
  );
}

const styles = StyleSheet.create({
  // In a persona's header, the other controls are this high.
  button: { height: GLASS_CONTROL_SIZE },
});
