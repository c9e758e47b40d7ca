/**
 * Shows a persona's conversation as the home of the app. Without an id it is the root home, which reads its
 * route's parameters.
 */
import { router, useIsFocused, useLocalSearchParams } from 'expo-router';
import { memo, useEffect, useRef } from 'react';
import { consumeOpenThreadHandoff } from '@/components/navigation/openThreadHandoff';
import { useApplyRouteMachineFilter } from '@/components/navigation/routeMachineFilter';
import { WobbaUpdateNotice } from '@/components/updates/WobbaUpdateNotice';
import { useIsTablet } from '@/hooks/useDeviceClass';
import { wobbaById } from '@/sync/personas/wobbaLookup';
import { useWobbaStore } from '@/sync/personas/wobbaStore';
import { textParam } from './homeDecision';
import { keepOpenThreadAcrossReloads } from './openThreadAcrossReloads';
import { PhoneHomeDrawer } from './PhoneHomeDrawer';
import { PhoneSelectedConversation } from './PhoneSelectedConversation';
import { legacyPhoneSelection } from './phoneConversationHref';
import { WobbaHomeBody } from './WobbaHomeBody';

keepOpenThreadAcrossReloads();

export const WobbaHome = memo(function WobbaHome({ wobbaId }: { wobbaId?: string }) {
  const isRoot = !wobbaId;
  const split = useIsTablet();
  const params = useLocalSearchParams();
  const session = isRoot ? textParam(params.session) : '';
  const current = wobbaId || textParam(params.wobba) || undefined;
  useApplyRouteMachineFilter();
  useLegacySelection(isRoot);
  useFreshStart(isRoot, current);

  const notice = !split && <WobbaUpdateNotice variant="floating" />;
  const body = <WobbaHomeBody key={current} wobbaId={current} isRoot={isRoot} notice={notice} />;
  if (split) return body;
  return (
    <PhoneHomeDrawer shows={`${current}/${session}`}>
      {session ? <PhoneSelectedConversation sessionId={session} notice={notice} /> : body}
    </PhoneHomeDrawer>
  );
});

/** If the address names a persona, replaces that parameter with the persona's conversation as soon as it is known. */
function useLegacySelection(isRoot: boolean): void {
  const params = useLocalSearchParams();
  const focused = useIsFocused();
  const session = useWobbaStore(
    ({ wobbas }) => legacyPhoneSelection(params, (id) => wobbaById(wobbas, id)?.mainThreadId)?.session,
  );
  useEffect(() => {
    // `router.setParams` applies to the screen in front.
    if (isRoot && focused && session !== undefined) router.setParams({ session, wobba: undefined });
  }, [isRoot, focused, session]);
}

/** The root home shows the main conversation of each persona, unless one of its threads was opened on the way here. */
function useFreshStart(isRoot: boolean, wobbaId: string | undefined): void {
  const shown = useRef<{ wobbaId: string | undefined } | null>(null);
  useEffect(() => {
    const before = shown.current;
    shown.current = { wobbaId };
    if (!isRoot || (before && before.wobbaId === wobbaId)) return;
    const { openThread, setOpenThread } = useWobbaStore.getState();
    if (before || !consumeOpenThreadHandoff(openThread)) setOpenThread(null);
  }, [isRoot, wobbaId]);
}
