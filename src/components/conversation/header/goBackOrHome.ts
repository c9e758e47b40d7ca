import { router } from 'expo-router';
import { followCaughtBack } from '@/platform/caughtBack';

export function goBackOrHome(): void {
  if (followCaughtBack()) return;
  if (router.canGoBack()) router.back();
  else router.replace('/');
}
