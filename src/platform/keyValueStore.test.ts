import { expect, test } from 'vitest';
import { openKeyValueStore } from './keyValueStore';

test('stores with different names do not see each other, and a text is no number', () => {
  const drafts = openKeyValueStore('drafts');
  const modes = openKeyValueStore('modes');
  drafts.set('a', '1');
  drafts.set('b', 2);
  modes.set('a', 'plan');

  expect([drafts.getString('a'), drafts.getNumber('a'), drafts.getNumber('b')]).toEqual(['1', undefined, 2]);
  drafts.clearAll();
  expect(drafts.getAllKeys()).toEqual([]);
  expect(modes.getString('a')).toBe('plan');
});
