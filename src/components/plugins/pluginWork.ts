/**
 * Long operations on the plugins of machines. They outlast the page that started them, and every page that shows the
 * plugin shows their progress.
 */
import { useStore } from 'zustand';
import { createStore } from 'zustand/vanilla';
import { type ActionOptions, runAction } from '@/hooks/useAction';
import { InflightDedupe } from '@/utils/InflightDedupe';
import { withEntry, withoutEntry } from '@/utils/mapEntries';

/** "set-up" enables the plugin, and installs and enables what it depends on. */
type WorkKind = 'install' | 'set-up';

/** The progress of the running operations, in percent. */
const running = createStore<ReadonlyMap<string, number>>(() => new Map());
const runs = new InflightDedupe<void>();

export function usePluginWork(machineId: string | undefined) {
  const percents = useStore(running);
  const keyOf = (pluginId: string, kind: WorkKind) => `${machineId}\0${pluginId}\0${kind}`;
  return {
    /** Null while no such operation is running. */
    percentOf: (pluginId: string, kind: WorkKind) => percents.get(keyOf(pluginId, kind)) ?? null,
    /**
     * Resolves once the operation has ended or its error has been shown. A running operation is awaited instead of
     * being started again.
     */
    run: <Answer>(
      pluginId: string,
      kind: WorkKind,
      operation: (onProgress: (percent: number) => void) => Promise<Answer>,
      options?: ActionOptions<Answer>,
    ): Promise<void> => {
      const key = keyOf(pluginId, kind);
      const onProgress = (percent: number) =>
        running.setState((current) => withEntry(current, key, percent), true);
      return runs.run(key, async () => {
        onProgress(0);
        await runAction(() => operation(onProgress), options);
        running.setState((current) => withoutEntry(current, key), true);
      });
    },
  };
}
