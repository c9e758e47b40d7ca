/**
 * What machines are doing to plugins that takes a while. It outlasts the page on which it was begun, and every page that
 * shows the plugin shows it too.
 */
import { useStore } from 'zustand';
import { createStore } from 'zustand/vanilla';
import { type ActionOptions, runAction } from '@/hooks/useAction';
import { InflightDedupe } from '@/utils/InflightDedupe';
import { withEntry, withoutEntry } from '@/utils/mapEntries';

/** "set-up" also installs what the plugin needs, and turns it on. */
type WorkKind = 'install' | 'set-up';

/** How much is done, in percent. */
const running = createStore<ReadonlyMap<string, number>>(() => new Map());
const runs = new InflightDedupe<void>();

export function usePluginWork(machineId: string | undefined) {
  const percents = useStore(running);
  const keyOf = (pluginId: string, kind: WorkKind) => `${machineId}\0${pluginId}\0${kind}`;
  return {
    /** Null while nothing of this kind runs. */
    percentOf: (pluginId: string, kind: WorkKind) => percents.get(keyOf(pluginId, kind)) ?? null,
    /** Settles once it is done or the user knows why not. What runs already is waited for, and not begun a second time. */
    run: <Answer>(
      pluginId: string,
      kind: WorkKind,
      operation: (tell: (percent: number) => void) => Promise<Answer>,
      options?: ActionOptions<Answer>,
    ): Promise<void> => {
      const key = keyOf(pluginId, kind);
      const tell = (percent: number) => running.setState((held) => withEntry(held, key, percent), true);
      return runs.run(key, async () => {
        tell(0);
        await runAction(() => operation(tell), options);
        running.setState((held) => withoutEntry(held, key), true);
      });
    },
  };
}
