import { expect, test, vi } from 'vitest';
import { Modal } from '@/modal/modalManager';
import {
  changedFields,
  editedSince,
  editField,
  mayReplaceNewer,
  NOTHING_EDITED,
  newerFields,
} from './editedFields';

const LOADED = { name: 'Beds', prompt: 'Water them', tags: ['a'] };
const edited = editField(
  editField(
    editField(NOTHING_EDITED, LOADED, { prompt: 'Wat' }),
    { ...LOADED, prompt: 'Newer' },
    { prompt: 'Weed' },
  ),
  LOADED,
  { name: 'Beds' },
);

test('only what was really changed is saved, and what was saved is no change by others', () => {
  expect(changedFields(edited)).toEqual({ prompt: 'Weed' });
  const later = editedSince(editField(edited, LOADED, { prompt: 'Weed all' }), edited);
  expect(newerFields(later, { ...LOADED, prompt: 'Weed' })).toEqual({});
});

test.each([
  ['nothing else', LOADED, {}],
  ['another field', { ...LOADED, name: 'Pots', tags: [] }, {}],
  ['the same field', { ...LOADED, prompt: 'Feed' }, { prompt: 'Feed' }],
  ['the same field to the same text', { ...LOADED, prompt: 'Weed' }, {}],
])('somebody else has changed %s', (_, now, newer) => {
  expect(newerFields(edited, now)).toEqual(newer);
});

test('a newer text is shown and replaced only if the user agrees', async () => {
  const confirm = vi.spyOn(Modal, 'confirm').mockResolvedValue(false);
  expect(await mayReplaceNewer([])).toBe(true);
  expect(confirm).not.toHaveBeenCalled();
  expect(await mayReplaceNewer(['Feed'])).toBe(false);
  expect(confirm.mock.lastCall?.[1]).toContain('Feed');
});
