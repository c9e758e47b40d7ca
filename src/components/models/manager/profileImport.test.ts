import { expect, test } from 'vitest';
import { LlmProfileInputSchema } from '@/sync/models/llmProfile';
import { chooseImportIds, importProfiles } from './profileImport';

const endpoint = { api_key: 'key', base_url: '', model: 'm', temperature: 0, max_tokens: 1 };
const profile = (id: string) =>
  LlmProfileInputSchema.parse({ id, name: `Model ${id}`, chat: endpoint, compress: endpoint });

test('profiles are copied in order and get a new id if theirs is taken, and a refusal does not stop the others', async () => {
  const saved: ReturnType<typeof profile>[] = [];
  const refusal = new Error('no');
  const profiles = ['a', 'b', 'c'].map(profile);
  const ids = chooseImportIds(profiles, new Set(['c']), new Map());
  const outcome = await importProfiles(profiles, {
    ids,
    copyWord: 'copy',
    save: async (input) => {
      if (input.id === 'a') throw refusal;
      saved.push(input);
    },
  });
  expect(outcome).toEqual({ imported: 2, failure: refusal });
  expect(saved[0]).toEqual(profile('b'));
  expect(saved[1]).toEqual({ ...profile('c'), id: expect.not.stringMatching(/^c$/), name: 'Model c (copy)' });

  // By now the machine lists what it has saved.
  const listed = new Set(['c', ...saved.map(({ id }) => id)]);
  expect(chooseImportIds(profiles, listed, ids)).toEqual(ids);
});
