/** A module that is loaded on first use. Callers that can't wait hand over a callback, which runs once it is loaded. */

import { errorText } from './errorText';
import { frontendLog } from './tauri';

export type LazyModule<Module> = {
  /** After a failure the next call tries again. */
  load(): Promise<Module>;
  /** Null until `load` has succeeded. Doesn't start loading. */
  loaded(): Module | null;
  /**
   * Runs the callback at once when the module is there. Otherwise it loads the module and runs the callbacks in the order
   * in which they came; after a failed load they wait for the next one.
   */
  whenLoaded(use: (module: Module) => void): void;
};

export function lazyModule<Module extends object>(
  name: string,
  importModule: () => Promise<Module>,
): LazyModule<Module> {
  let module: Module | null = null;
  let loading: Promise<Module> | null = null;
  const waiting: ((module: Module) => void)[] = [];

  function arrive(arrived: Module): Module {
    // A callback that hands over another one puts it at the end of the queue.
    for (let use = waiting.shift(); use; use = waiting.shift()) {
      try {
        use(arrived);
      } catch (error) {
        frontendLog(`A call that waited for ${name} failed: ${errorText(error)}`, 'warn');
      }
    }
    module = arrived;
    return arrived;
  }

  function load(): Promise<Module> {
    loading ??= importModule().then(arrive, (error: unknown) => {
      loading = null;
      throw error;
    });
    return loading;
  }

  return {
    load,
    loaded: () => module,
    whenLoaded(use) {
      if (module) return use(module);
      waiting.push(use);
      load().catch((error) => frontendLog(`Failed to load ${name}: ${errorText(error)}`, 'warn'));
    },
  };
}
