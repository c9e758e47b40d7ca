import { router, useIsFocused, useLocalSearchParams } from 'expo-router';
import { useEffect, useLayoutEffect } from 'react';
import { useWobbaDesktopChrome } from '@/components/wobba/desktop/desktopChromeStore';
import { useMachineSwitchGoesHome } from '@/components/wobba/useMachineSwitchGoesHome';
import { useIsTablet } from '@/hooks/useDeviceClass';
import { useWobbaHomeMode } from '@/sync/personas/useHomeMode';
import { decideHomeScreen, textParam } from './homeDecision';
import { MainView } from './MainView';
import { PendingHome } from './PendingHome';
import { PhoneSelectedConversation } from './PhoneSelectedConversation';
import { useConversationAcrossShells } from './useConversationAcrossShells';
import { WobbaHome } from './WobbaHome';
import { WobbaTabsShell } from './WobbaTabsShell';

export function SignedInHome() {
  const split = useIsTablet();
  useOwnAddress();
  useConversationAcrossShells(split);
  return (
    <>
      {!split && <MachineSwitchWatch />}
      <ChosenScreen />
    </>
  );
}

/** The drawer watches too, but goes away with the home when nothing is known of the new machine yet. */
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

/** The names in brackets of the route files. */
const STRAY_PARAMETERS = ['id', 'threadId', 'taskId', 'cardId', 'messageId', 'contactId'];

/** A link that starts the app on another screen leaves that screen's parameters with the home beneath it. */
function useOwnAddress(): void {
  const held = useLocalSearchParams();
  const isStray = useIsFocused() && STRAY_PARAMETERS.some((name) => held[name]);
  useEffect(() => {
    if (isStray) router.setParams(Object.fromEntries(STRAY_PARAMETERS.map((name) => [name, undefined])));
  }, [isStray]);
}
