import { router, useSegments } from 'expo-router';
import { useEffect } from 'react';
import { useAuth } from '@/auth/AuthContext';

/** What somebody without access may see, by the names of the route files. A folder's name stands for all that it holds. */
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
  // These show the sign-in in their own place, and go on there after it.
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
 * Every other screen is nothing without access: it would wait for ever, or look empty. Another tab may end the sign-in, and
 * a page is loaded again at its own address after that. The way to sign in stands at the home.
 */
export function useHomeWhenSignedOut(): void {
  const { hasAppAccess } = useAuth();
  const [, folder = '', ...rest] = useSegments();
  const screen = [folder, ...rest].join('/');
  const isOpen = hasAppAccess || OPEN_SCREENS.has(folder) || OPEN_SCREENS.has(screen);
  const closedScreen = isOpen ? null : screen;
  useEffect(() => {
    if (closedScreen !== null) router.dismissTo('/');
  }, [closedScreen]);
}
