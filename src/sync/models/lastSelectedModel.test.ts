/*
 * Checks that the last chosen model is kept per machine, and what is left of the record after
 * unreadable text or a failed write.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { openKeyValueStore } from '@/platform/keyValueStore';
import {
  loadLastSelectedModelId,
  pinnedModelIdForNewSession,
  saveLastSelectedModelId,
} from './lastSelectedModel';

const store = openKeyValueStore('last-selected-model');

beforeEach(() => store.clearAll());

test("a new session of the platform's own agent takes the model last chosen on its machine", () => {
  saveLastSelectedModelId('m', 'x');
  saveLastSelectedModelId('n', 'y');
  // An empty model id is not saved, so 'x' stays.
  saveLastSelectedModelId('m', '');
  expect(pinnedModelIdForNewSession('m')).toBe('x');
  expect(pinnedModelIdForNewSession('n', 'norvo')).toBe('y');
  expect(pinnedModelIdForNewSession('n', 'claude')).toBeUndefined();
  // Every plain object inherits a `constructor`; only the record's own entries count as machines.
  expect(pinnedModelIdForNewSession('constructor')).toBeUndefined();
  expect(pinnedModelIdForNewSession(null)).toBeUndefined();
});

test('what cannot be read is forgotten, and so is everything when the store is full', () => {
  store.set('last-selected-models-v1', '["x"');
  expect(loadLastSelectedModelId('m')).toBeNull();
  saveLastSelectedModelId('m', 'x');
  expect(loadLastSelectedModelId('m')).toBe('x');
  vi.spyOn(store, 'set').mockImplementationOnce(() => {
    throw new Error('full');
  });
  // The failed write deletes the whole record, so the choice for 'm' goes with it.
  saveLastSelectedModelId('n', 'y');
  expect(loadLastSelectedModelId('m')).toBeNull();
});
