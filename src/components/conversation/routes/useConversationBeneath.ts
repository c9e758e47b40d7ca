/**
 * Puts a conversation below a page that belongs to it. If such a page is opened by its URL or reloaded, only the home
 * is below it. The conversation then shows beside the page, and "back" leads to it.
 */
import {
  router,
  useLocalSearchParams,
  useNavigation,
  useNavigationContainerRef,
  useRoute,
} from 'expo-router';
import { useEffect, useEffectEvent } from 'react';
import { conversationNavigation } from '@/components/navigation/conversationNavigation';
import { markOpenThreadHandoff } from '@/components/navigation/openThreadHandoff';
import { useIsTablet } from '@/hooks/useDeviceClass';
import { useWobbaHomeMode } from '@/sync/personas/useHomeMode';
import { useWobbaStore } from '@/sync/personas/wobbaStore';
import { useIsDataReady } from '@/sync/store/settingsHooks';
import { storage } from '@/sync/store/storage';

type HomeNavigation = {
  getState(): { routes: readonly { key: string; name: string; params?: { session?: string } }[] };
  dispatch(action: { type: 'SET_PARAMS'; payload: { params: object }; source: string }): void;
};

export function useConversationBeneath(sessionId: string): void {
  const navigation = useNavigation<HomeNavigation>();
  const container = useNavigationContainerRef();
  const { name } = useRoute();
  const params = useLocalSearchParams();
  const wide = useIsTablet();
  const mode = useWobbaHomeMode();
  const arePersonasKnown = useWobbaStore(({ wobbas }) => wobbas.length > 0) || mode === 'legacy';
  const isReady = useIsDataReady() && mode !== 'pending' && arePersonasKnown;

  // The router derives the browser's history from the difference between two rendered states. Steps that follow too
  // quickly would end up in one entry.
  const lay = useEffectEvent(() => {
    const [home, page, ...others] = navigation.getState().routes;
    if (home?.name !== 'index' || !page || others.length > 0) return;
    const { wobbas, rootWobbaId, threadsByWobba, openThread, setOpenThread } = useWobbaStore.getState();
    const target = conversationNavigation(sessionId, {
      wide,
      pathname: '/',
      wobbaMode: mode === 'wobba',
      wobbas,
      rootWobbaId,
      threadsByWobba,
      sessionsById: storage.getState().sessions,
      otherMachine: false,
    });
    if (target.action === 'dismissTo') return;
    if (target.action === 'setParams') {
      if (target.params.session === (home.params?.session ?? '')) return;
      navigation.dispatch({ type: 'SET_PARAMS', payload: { params: target.params }, source: home.key });
      return;
    }
    const { openThread: thread = null } = target;
    // After a reload, the home may still show another thread.
    if (thread?.threadId !== openThread?.threadId) {
      setOpenThread(thread);
      markOpenThreadHandoff(thread);
    }
    if (target.action === 'push') {
      const stop = container.addListener('state', () => {
        stop();
        setTimeout(() => router.push({ pathname: `/${name}`, params }));
      });
      router.replace(target.href);
    }
  });
  useEffect(() => {
    if (!isReady) return;
    const timer = setTimeout(() => lay());
    return () => clearTimeout(timer);
  }, [isReady]);
}
