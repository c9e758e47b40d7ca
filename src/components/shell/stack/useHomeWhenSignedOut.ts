import { router, useSegments } from 'expo-router';
import { useEffect } from 'react';
import { useAuth } from '@/auth/AuthContext';
import { isAppReloading } from '@/platform/reloadApp';

/**
 * Screens that are available without access, by the names of their route files. The name of a folder includes
 * everything in it.
 */
const OPEN_SCREENS: ReadonlySet<string> = new Set([
  '',
  'login',
  'oauth',
  'restore',
  'server',
  'settings/appearance',
  'settings/language',
  'settings/theme',
  'changelog',
  'demo',
  'dev',
  // These screens show the sign-in in place, and continue after it.
  'calls',
  'interact',
  'pane',
  'quick-ask',
  'session/[id]',
  'share',
  'terminal',
  'wobba/[id]',
  'wobba/[id]/thread/[threadId]',
]);

/**
 * Sends a user without access to the home, which offers the sign-in. All other screens would wait for ever or
 * look empty after another tab has signed out, even if their page is reloaded.
 */
export function useHomeWhenSignedOut(): void {
  const { hasAppAccess } = useAuth();
  const [, folder = '', ...rest] = useSegments();
  const screen = [folder, ...rest].join('/');
  const isOpen = hasAppAccess || OPEN_SCREENS.has(folder) || OPEN_SCREENS.has(screen);
  const closedScreen = isOpen ? null : screen;
  useEffect(() => {
    // After a sign-out, the reloaded app comes through here again.
    if (closedScreen !== null && !isAppReloading()) router.dismissTo('/');
  }, [closedScreen]);
}
