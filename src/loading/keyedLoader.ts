/** The runner behind `useKeyedLoad`: the loads of one key, of which only the latest counts. */
import { createStore } from 'zustand/vanilla';
import { onMachineReturn, onServerReturn } from '@/sync/machines/machineReturns';
import { asError } from '@/utils/errorText';
import { withLoadTimeout } from '@/utils/loadError';
import { refusalOf } from '@/utils/refusalOf';

export type LoadState<Data> = {
  /** The latest answer. It stays while a reload runs and after one has failed. */
  data: Data | undefined;
  /** Why the latest load failed. Only a load that succeeds clears it. */
  error: Error | null;
  loading: boolean;
  /** Whether a load for this key has succeeded. */
  loadedOnce: boolean;
};

export type LoadRequest = {
  /** Aborted once the answer is no longer wanted. A load that does more than read checks it after each wait. */
  signal: AbortSignal;
  /** True for a reload, which a cache must not answer. */
  force: boolean;
};

export type LoadSource<Data> = {
  /** Another id means other data: it is loaded at once, and what was loaded before stays until then. */
  id: string;
  /** The machines and conversations that the key names. It loads again when one of them can be reached again. */
  names: readonly string[];
  load: (request: LoadRequest) => Promise<Data>;
  deadlineMs: number | null;
  /** Whether the data never changes once it is loaded, such as a file's content. */
  isLasting: boolean;
};

export function createKeyedLoader<Data>(initialData: Data | undefined, willLoad: boolean) {
  const store = createStore<LoadState<Data>>(() => ({
    data: initialData,
    error: null,
    loading: willLoad,
    loadedOnce: false,
  }));
  /** Null while nothing may be loaded: without a key, and after the key or the screen has gone. */
  let source: LoadSource<Data> | null = null;
  let running: { controller: AbortController; force: boolean; repeatsOnFailure?: boolean } | null = null;
  const waiting: (() => void)[] = [];
  let stopListening = () => {};

  function endRunning(): void {
    running?.controller.abort();
    running = null;
  }

  function releaseWaiting(): void {
    for (const resolve of waiting.splice(0)) resolve();
  }

  function start({ load, deadlineMs }: LoadSource<Data>, isForced: boolean): void {
    // A load that replaces a forced one must not answer it from a cache.
    const force = isForced || running?.force === true;
    endRunning();
    const controller = new AbortController();
    running = { controller, force };
    if (!store.getState().loading) store.setState({ loading: true });

    const finish = (outcome: Partial<LoadState<Data>>) => {
      if (controller.signal.aborted) return;
      if (outcome.error && source && running?.repeatsOnFailure) return start(source, force);
      endRunning();
      store.setState({ ...outcome, loading: false });
      releaseWaiting();
    };
    const answer = new Promise<Data>((resolve) => resolve(load({ signal: controller.signal, force })));
    (deadlineMs === null ? answer : withLoadTimeout(answer, deadlineMs)).then(
      (data) => {
        const error = refusalOf(data);
        finish(error ? { error } : { data, error: null, loadedOnce: true });
      },
      (failure: unknown) => finish({ error: asError(failure) }),
    );
  }

  function noteReturn({ isInitial }: { isInitial: boolean }): void {
    const { error, loadedOnce } = store.getState();
    const isWorthReading = error || !loadedOnce || !(source?.isLasting || isInitial);
    if (!running && source && isWorthReading) start(source, false);
    // The running load may have begun before the machine could answer, or have joined a call that did.
    if (running) running.repeatsOnFailure = true;
  }

  function stop(): void {
    stopListening();
    source = null;
    endRunning();
    releaseWaiting();
  }

  return {
    store,
    /** The first source of an id starts a load; later ones serve the loads to come. Null only keeps the data. */
    setSource(next: LoadSource<Data> | null): void {
      if (source?.id === next?.id) {
        source = next;
        return;
      }
      const hadSource = source !== null;
      stop();
      source = next;
      if (!next) {
        store.setState({ loading: false });
        return;
      }
      const stops = [
        onMachineReturn(next.names, noteReturn),
        onServerReturn(() => noteReturn({ isInitial: true })),
      ];
      stopListening = () => {
        for (const stop of stops) stop();
      };
      if (hadSource) store.setState({ error: null, loadedOnce: false });
      start(next, false);
    },
    stop,
    reload({ force = true }: { force?: boolean } = {}): Promise<void> {
      return new Promise((resolve) => {
        if (!source) return resolve();
        waiting.push(resolve);
        start(source, force);
      });
    },
    update(change: (data: Data) => Data): void {
      if (!source) return;
      const { data } = store.getState();
      if (data !== undefined) store.setState({ data: change(data) });
      // A load that began before the change would undo it. No force is needed, since caches were invalidated by the
      // change.
      if (running) start(source, false);
    },
  };
}
