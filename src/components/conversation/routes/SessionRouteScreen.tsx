/** Any conversation by its id. Today a wide window shows it here, also when it belongs to a persona. */
import { useLocalSearchParams } from 'expo-router';
import { useAuth } from '@/auth/AuthContext';
import { WobbaShellContext } from '@/components/chat/compact/displayMode';
import { BrowserAuthEntry } from '@/components/signIn/BrowserAuthEntry';
import { openConversation } from '@/components/wobba/useOpenConversation';
import { useIsTablet } from '@/hooks/useDeviceClass';
import { useWobbaHomeMode } from '@/sync/personas/useHomeMode';
import { t } from '@/text';
import { ThreadSessionPage } from '../page/ThreadSessionPage';
import { useContinuationTail } from './continuationTail';
import { PhoneConversationRedirect } from './PhoneConversationRedirect';
import { useApplyRouteMachineFilter } from './routeMachineFilter';

export function SessionRouteScreen() {
  const { id } = useLocalSearchParams<{ id: string }>();
  const { hasAppAccess } = useAuth();
  const split = useIsTablet();
  const mode = useWobbaHomeMode();
  const machineId = useApplyRouteMachineFilter();
  const tail = useContinuationTail(id);

  if (!hasAppAccess) return <BrowserAuthEntry />;
  if (!split && !tail) return <PhoneConversationRedirect session={id} machineId={machineId} />;
  return (
    <WobbaShellContext value={mode === 'wobba'}>
      <ThreadSessionPage
        key={id}
        id={id}
        readOnlyReason={tail && t('agentInput.codexPermissionMode.readOnly')}
        onBack={tail ? () => openConversation(tail) : undefined}
      />
    </WobbaShellContext>
  );
}
