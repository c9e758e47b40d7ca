import { beforeEach, expect, test } from 'vitest';
import { FOLD_OVERRIDE_LIMIT } from '@/sync/transcript/transcriptLimits';
import {
  expandedToolCardCount,
  getToolCardExpanded,
  rememberToolCardExpanded,
  resetToolCardExpanded,
  toolCardDisclosureKey,
} from './toolCardDisclosure';

beforeEach(resetToolCardExpanded);

test.each([
  [{ sessionId: 's', messageId: 'm', callId: 'c' }, 's:m:c'],
  [{ callId: 'c' }, 'local:c'],
  [{ sessionId: 's', messageId: '' }, undefined],
])('the key of %j is %s', (call, key) => {
  expect(toolCardDisclosureKey(call)).toBe(key);
});

test('the choice that was written longest ago makes room, however lately it was read', () => {
  for (let key = 0; key < FOLD_OVERRIDE_LIMIT; key += 1) rememberToolCardExpanded(`${key}`, true);
  rememberToolCardExpanded('0', false);
  getToolCardExpanded('1', false);
  rememberToolCardExpanded('new', true);
  rememberToolCardExpanded(undefined, true);
  expect(['0', '1', 'new'].map((key) => getToolCardExpanded(key, false))).toEqual([false, false, true]);
  expect(getToolCardExpanded('0', true)).toBe(false);
  expect(expandedToolCardCount()).toBe(FOLD_OVERRIDE_LIMIT);
});
