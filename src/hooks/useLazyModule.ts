import { useEffect, useState } from 'react';
import { errorText } from '@/utils/errorText';
import type { LazyModule } from '@/utils/lazyModule';
import { frontendLog } from '@/utils/tauri';

/** Null until the module has loaded, which renders the component again. Only loads if `isNeeded`. */
export function useLazyModule<Module extends object>(
  lazy: LazyModule<Module>,
  isNeeded = true,
): Module | null {
  const [module, setModule] = useState(() => lazy.loaded());
  useEffect(() => {
    if (!isNeeded || module) return;
    lazy.load().then(
      (loaded) => setModule(() => loaded),
      (error) => frontendLog(`[useLazyModule] a bundle did not load: ${errorText(error)}`, 'warn'),
    );
  }, [lazy, isNeeded, module]);
  return isNeeded ? module : null;
}
