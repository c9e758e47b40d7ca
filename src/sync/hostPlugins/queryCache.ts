/** Answers of machines about their plugins, kept for a short while. */
import { createListeners } from '@/utils/listeners';
import { forgetOnMachineReturn } from '../machines/machineReturns';
import type { HostPluginListResult, MachineRecommendation } from './hostPlugin';

export const HOST_PLUGIN_CACHE_MS = 30_000;

const BETWEEN = '\0';

/** Requests for one key are shared while they run. What `load` rejects with is not kept. */
export class QueryCache<Answer> {
  readonly #kept = new Map<string, { answer: Answer; until: number }>();
  readonly #running = new Map<string, Promise<Answer>>();

  /** `onLoaded` hears an answer that was not in the cache, once, before anybody gets it. */
  get(key: string, load: () => Promise<Answer>, onLoaded?: (answer: Answer) => void): Promise<Answer> {
    const kept = this.#kept.get(key);
    if (kept && kept.until > Date.now()) return Promise.resolve(kept.answer);
    this.#kept.delete(key);
    const running = this.#running.get(key);
    if (running) return running;

    const started: Promise<Answer> = load().then(
      (answer) => {
        // Something changed on the machine after it was asked, so that this answer may be from before.
        if (this.#running.get(key) !== started) return this.get(key, load, onLoaded);
        this.#running.delete(key);
        this.#kept.set(key, { answer, until: Date.now() + HOST_PLUGIN_CACHE_MS });
        onLoaded?.(answer);
        return answer;
      },
      (error) => {
        if (this.#running.get(key) === started) this.#running.delete(key);
        throw error;
      },
    );
    this.#running.set(key, started);
    return started;
  }

  forget(isForgotten: (key: string) => boolean): void {
    for (const entries of [this.#kept, this.#running]) {
      for (const key of [...entries.keys()]) if (isForgotten(key)) entries.delete(key);
    }
  }
}

const changes = createListeners<[machineId: string | undefined]>('host plugins');

/** Plugins were installed, removed, or switched on or off. */
export function onHostPluginsChanged(machineId: string, listener: () => void): () => void {
  return changes.subscribe((changedId) => {
    if (changedId === undefined || changedId === machineId) listener();
  });
}

/** By machine and project. */
export const hostPluginLists = new QueryCache<HostPluginListResult>();
/** By machine. */
export const hostPluginRecommendations = new QueryCache<MachineRecommendation[]>();

/** Has screens read a machine's plugins again, because its answer came after they had stopped waiting. */
export function announceHostPlugins(machineId: string): void {
  changes.emit(machineId);
}

export function hostPluginListKey(machineId: string, workdir = ''): string {
  return machineId + BETWEEN + workdir;
}

/** After every change to a machine's plugins; without an id, for all machines. */
export function invalidateHostPluginQueryCache(machineId?: string): void {
  forgetAnswersOf((id) => machineId === undefined || id === machineId);
  changes.emit(machineId);
}

function forgetAnswersOf(isForgotten: (machineId: string) => boolean): void {
  for (const cache of [hostPluginLists, hostPluginRecommendations]) {
    cache.forget((key) => isForgotten(key.split(BETWEEN)[0] ?? ''));
  }
}

forgetOnMachineReturn((machineIds) => forgetAnswersOf((id) => machineIds.has(id)));
