/*
 * Checks how profiles are grouped by source and which one of a group summarises for the rest. The
 * schemas fill in what the short fixtures leave out, so the functions get complete profiles.
 */
import { expect, test } from 'vitest';
import { byokSourceGroupKey, declareGroupCompressModel, defaultGroupCompressModelId } from './keyGroups';
import { LlmProfileInputSchema, LlmProfileSchema } from './llmProfile';

const endpoint = { api_key: '', base_url: '', temperature: 1, max_tokens: 1 };
const input = (model: string) =>
  LlmProfileInputSchema.parse({ id: model, chat: { ...endpoint, model }, compress: { ...endpoint, model } });

// With 'b' listed twice only the first, index 1, is marked. For 'gone' the search gives -1, which
// is raised to 0, so the first profile is marked.
test.each<[string[], string | undefined, (boolean | undefined)[]]>([
  [['a'], 'a', [undefined]],
  [['a', 'b', 'b'], 'b', [false, true, false]],
  [['a', 'b'], 'gone', [true, false]],
  [['a', 'b'], undefined, [true, false]],
])('of the models %j with %s preferred, one summarises for all', (models, preferred, marks) => {
  const marked = declareGroupCompressModel(models.map(input), preferred);
  expect(marked.map((profile) => profile.is_compress_model)).toEqual(marks);
});

test('the preferred model summarises when it is there', () => {
  expect(defaultGroupCompressModelId(['a', 'b'], 'b')).toBe('b');
  expect(defaultGroupCompressModelId(['a', 'b'], 'c')).toBe('a');
  expect(defaultGroupCompressModelId([], 'c')).toBeNull();
});

// A blank group trims to nothing and falls back to the endpoint, where a missing format counts as
// anthropic.
test.each([
  [{ pickerGroup: ' Team ' }, 'group:Team'],
  [{ pickerGroup: ' ', chat: { base_url: ' https://lab/v1// ' } }, 'endpoint:anthropic:https://lab/v1'],
  [{ apiFormat: 'openai', chat: { base_url: 'https://lab/v1' } }, 'endpoint:openai:https://lab/v1'],
])('%o belongs to the source %s', (fields, key) => {
  expect(byokSourceGroupKey(LlmProfileSchema.parse({ id: 'a', ...fields }))).toBe(key);
});
