/** Loads what a screen shows for a key, such as a machine's id. */
import { useEffect, useRef } from 'react';
import { useStore } from 'zustand';
import { PAGE_LOAD_TIMEOUT_MS } from '@/utils/loadError';
import { createKeyedLoader, type LoadRequest, type LoadState } from './keyedLoader';
import { isKeySet, type KeyPart, keyId, type StateKey, useKeyedInstance } from './useKeyedInstance';

export type KeyedLoad<Data> = LoadState<Data> & {
  /**
   * Loads again, in place of a load that is running. Resolves once the outcome is in the state, and never rejects.
   * Like `update`, it keeps its identity while the key stays, and does nothing while another key is set.
   */
  reload: (options?: { force?: boolean }) => Promise<void>;
  /** Changes the data in place, as after a confirmed delete. Does nothing while there is no data. */
  update: (change: (data: Data) => Data) => void;
};

export type KeyedLoadOptions<Data> = {
  /** `PAGE_LOAD_TIMEOUT_MS` unless given; null sets no deadline. */
  deadlineMs?: number | null;
  /** For data that never changes, such as a file's content: when the machine is back, only a failed load runs again. */
  isLasting?: boolean;
  /** The value of `data` until the key's first answer, and while there is no key. */
  initialData?: Data;
  /**
   * The part of the key whose data may stay on display: while the rest of the key changes or is gone, `data` is what was
   * loaded before, until the new key's answer has come.
   */
  keepDataWithin?: StateKey | null;
};

/** A key whose parts must all be there: null until they are. */
export function allOf<const Parts extends readonly KeyPart[]>(
  ...parts: Parts
): { readonly [Index in keyof Parts]: NonNullable<Parts[Index]> } | null {
  const isThere = parts.every((part) => part !== null && part !== undefined && part !== '');
  return isThere ? (parts as { readonly [Index in keyof Parts]: NonNullable<Parts[Index]> }) : null;
}

/**
 * The state belongs to the key: the render that brings another key already has a fresh state, and late answers for
 * the old one are dropped. Nothing loads while the key is null, undefined or "". A rejection, the deadline and an
 * answer with `success: false` all end in `error`.
 *
 * A key that names a machine, or a conversation on one, loads again when that machine is back. Whatever has failed loads
 * again when the connection to the server is back.
 *
 *     const tasks = useKeyedLoad(machineId, (id) => machineListScheduledTasks(id));
 */
export function useKeyedLoad<const Key extends StateKey, Data>(
  key: Key | null | undefined,
  load: (key: Key, request: LoadRequest) => Promise<Data>,
  {
    deadlineMs = PAGE_LOAD_TIMEOUT_MS,
    initialData,
    isLasting = false,
    keepDataWithin,
  }: KeyedLoadOptions<NoInfer<Data>> = {},
): KeyedLoad<Data> {
  const hasKey = isKeySet(key);
  const owner = isKeySet(keepDataWithin) ? keepDataWithin : key;
  const loader = useKeyedInstance(owner, () => createKeyedLoader<Data>(initialData, hasKey));

  // After every render, so that a reload calls the latest `load`.
  useEffect(() => {
    if (!hasKey) return loader.setSource(null);
    const source = { id: keyId(key), names: namesIn(key), deadlineMs, isLasting };
    loader.setSource({ ...source, load: (request) => load(key, request) });
  });
  useEffect(() => loader.stop, [loader]);

  // A key that goes and comes back gets a new loader. An action that began before must reach that one, or a row that
  // it has deleted would stay on screen.
  const id = keyId(owner);
  const latest = useRef({ id, loader });
  useEffect(() => {
    latest.current = { id, loader };
  }, [id, loader]);
  const controls = useKeyedInstance(owner, (): Pick<KeyedLoad<Data>, 'reload' | 'update'> => {
    const ofKey = () => (latest.current.id === id ? latest.current.loader : loader);
    return { reload: (options) => ofKey().reload(options), update: (change) => ofKey().update(change) };
  });

  const state = useStore(loader.store);
  return { ...state, ...controls };
}

function namesIn(key: StateKey | null | undefined): string[] {
  return [key].flat().filter((part) => typeof part === 'string');
}
