import { useLayoutEffect } from 'react';
import { useSetting } from '@/sync/store/settingsHooks';
import { setCurrentLanguage } from '@/text';

/** Keeps the interface in the language that the account prefers, also when that is changed on another device. */
export function useAppLanguage(): void {
  const preferred = useSetting('preferredLanguage');
  useLayoutEffect(() => setCurrentLanguage(preferred), [preferred]);
}
