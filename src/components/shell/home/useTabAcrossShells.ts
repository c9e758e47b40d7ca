/**
 * Keeps the phone's open tab on screen when a tablet is rotated or a window is widened: wide windows have a page for each.
 * In a narrow window the page stays, since a tab would begin anew.
 */
import { router, useIsFocused } from 'expo-router';
import { useEffect, useEffectEvent, useRef } from 'react';
import { keepEntry } from '@/components/navigation/backTrail';
import { useWobbaTabStore } from '@/components/navigation/wobbaTabStore';
import { useWobbaMachineId } from '@/sync/personas/useWobbas';

const PAGES = {
  home: null,
  inbox: '/inbox',
  scheduled: '/settings/scheduled-tasks',
  ideas: '/ideas',
} as const;

export function useTabAcrossShells(split: boolean): void {
  const isFocused = useIsFocused();
  const machineId = useWobbaMachineId();
  const wasSplit = useRef(split);
  const openAsPage = useEffectEvent(() => {
    const { tab, setTab } = useWobbaTabStore.getState();
    const page = PAGES[tab];
    if (!page || !isFocused) return;
    setTab('home');
    keepEntry(() => {
      router.push({ pathname: page, params: tab === 'scheduled' ? { machineId } : {} });
      return 'push';
    });
  });
  useEffect(() => {
    if (split && !wasSplit.current) openAsPage();
    wasSplit.current = split;
  }, [split]);
}
