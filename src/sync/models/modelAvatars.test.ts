/*
 * Checks how a model's id, and failing that its agent's name, leads to a vendor's mark, with null
 * when neither gives one away.
 */
import { expect, test } from 'vitest';
import { getDefaultAvatarForModelId, getDefaultAvatarForModelOption, isModelAvatar } from './modelAvatars';

// The order of the vendor table decides, not the place in the id: "gpt-or-claude" gives anthropic,
// which stands before openai there.
test.each([
  ['proxy-DeepSeek-V3', 'deepseek'],
  ['GLM-4.6', 'zhipu'],
  ['my-gpt-router', 'openai'],
  ['step-1v', 'stepfun'],
  ['google/deepseek-r1', 'deepseek'],
  ['gpt-or-claude', 'anthropic'],
  ['llama-3', null],
  ['', null],
])('the model %s goes by the mark of %s', (modelId, expected) => {
  expect(getDefaultAvatarForModelId(modelId)).toBe(expected);
});

test.each([
  [{ modelId: 'qwen-max', vendor: 'claude' }, 'qwen'],
  [{ modelId: 'custom-model', vendor: 'Codex' }, 'openai'],
  [{ modelId: null, vendor: 'norvo' }, 'minimax'],
  [{ vendor: 'constructor' }, null],
])('without a mark of the model, its agent decides: %o', (option, expected) => {
  expect(getDefaultAvatarForModelOption(option)).toBe(expected);
});

// An `in` check would accept "toString", which objects inherit.
test('only the ids of vendors have an image', () => {
  expect(['kimi', 'vendor:claude', 'toString'].map(isModelAvatar)).toEqual([true, false, false]);
});
