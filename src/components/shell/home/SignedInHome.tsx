import { router, useIsFocused, useLocalSearchParams, useNavigationContainerRef } from 'expo-router';
import { useEffect, useLayoutEffect } from 'react';
import { useBackTrail } from '@/components/navigation/backTrail';
import { useWobbaDesktopChrome } from '@/components/wobba/desktop/desktopChromeStore';
import { useIsTablet } from '@/hooks/useDeviceClass';
import { useWobbaHomeMode } from '@/sync/personas/useHomeMode';
import { useMachineSwitchGoesHome } from '../sidebar/useMachineSwitchGoesHome';
import { decideHomeScreen, textParam } from './homeDecision';
import { MainView } from './MainView';
import { PendingHome } from './PendingHome';
import { PhoneSelectedConversation } from './PhoneSelectedConversation';
import { useConversationAcrossShells } from './useConversationAcrossShells';
import { useTabAcrossShells } from './useTabAcrossShells';
import { WobbaHome } from './WobbaHome';
import { WobbaTabsShell } from './WobbaTabsShell';

export function SignedInHome() {
  const split = useIsTablet();
  useOwnAddress();
  useBackTrail(useNavigationContainerRef());
  useTabAcrossShells(split);
  useConversationAcrossShells(split);
  return (
    <>
      {!split && <MachineSwitchWatch />}
      <ChosenScreen />
    </>
  );
}

/** The drawer has this hook too, but is unmounted with the home while nothing is known of the new machine. */
function MachineSwitchWatch() {
  useMachineSwitchGoesHome();
  return null;
}

function ChosenScreen() {
  const session = textParam(useLocalSearchParams().session);
  const mode = useWobbaHomeMode();
  useLayoutEffect(() => useWobbaDesktopChrome.getState().setWobbaLive(mode === 'wobba'), [mode]);
  const screen = decideHomeScreen({ mode, split: useIsTablet(), session });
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

/** Parameters from the names of the route files. */
const STRAY_PARAMETERS = ['id', 'threadId', 'taskId', 'cardId', 'messageId', 'contactId'];

/**
 * If a link starts the app at another screen, the router also gives that screen's parameters to the home
 * beneath. This removes them.
 */
function useOwnAddress(): void {
  const parameters = useLocalSearchParams();
  const isStray = useIsFocused() && STRAY_PARAMETERS.some((name) => parameters[name]);
  useEffect(() => {
    if (isStray) router.setParams(Object.fromEntries(STRAY_PARAMETERS.map((name) => [name, undefined])));
  }, [isStray]);
}
