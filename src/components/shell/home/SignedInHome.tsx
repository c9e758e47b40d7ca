import { useLocalSearchParams } from 'expo-router';
import { useIsTablet } from '@/hooks/useDeviceClass';
import { useWobbaHomeMode } from '@/sync/personas/useHomeMode';
import { decideHomeScreen, textParam } from './homeDecision';
import { MainView } from './MainView';
import { PendingHome } from './PendingHome';
import { PhoneSelectedConversation } from './PhoneSelectedConversation';
import { WobbaHome } from './WobbaHome';
import { WobbaTabsShell } from './WobbaTabsShell';

export function SignedInHome() {
  const session = textParam(useLocalSearchParams().session);
  const screen = decideHomeScreen({ mode: useWobbaHomeMode(), split: useIsTablet(), session });
  switch (screen) {
    case 'wobba-home':
      return <WobbaHome />;
    case 'wobba-tabs':
      return <WobbaTabsShell />;
    case 'conversation':
      return <PhoneSelectedConversation sessionId={session} />;
    case 'pending':
      return <PendingHome />;
    case 'main':
      return <MainView variant="phone" />;
  }
}
