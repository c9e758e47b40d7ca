/*
 * Checks how served models are laid over a machine's list: which survive, in what order, whose
 * fields win, and what is reported when no row is marked for summarising.
 */
import { expect, test } from 'vitest';
import { LlmProfileSchema } from './llmProfile';
import { describeModelCatalogIssue, mergeModelsWithServerProxyModels } from './managedCatalogue';

/**
 * `region` is in no schema; it is there to show that unknown fields outlive both the parsing and
 * the merge.
 */
const listed = [
  { id: 'own', chat: { model: 'o' } },
  { id: 'sub-claude:opus', isSubscription: true },
  { id: 'proxy-gone', isProxy: true },
  {
    id: 'proxy-a',
    isProxy: true,
    name: 'Old',
    quotaSummary: '40%',
    chat: { model: 'a', context_window_tokens: 5000, region: 'eu' },
  },
].map((model) => LlmProfileSchema.parse(model));

test('served models come first, over what the machine knows of them; those no longer served go', () => {
  // No row has `isCompressModel`, so the default 'a' summarises for both. Any transport but
  // 'proxy' gives the prefix 'router-', and an unknown format becomes anthropic. A temperature of
  // 0 is kept, since 0.7 only replaces a missing one.
  const { models, issues } = mergeModelsWithServerProxyModels(listed, [
    { id: 'a', name: 'A', transport: 'proxy', isDefault: true, thinking: true },
    { id: 'b', name: 'B', transport: 'openrouter', apiFormat: 'other', temperature: 0 },
  ]);
  expect(issues).toEqual([]);
  expect(models.map(({ id }) => id)).toEqual(['proxy-a', 'router-b', 'own', 'sub-claude:opus']);
  expect(models.slice(0, 2)).toMatchObject([
    {
      name: 'A',
      quotaSummary: '40%',
      supportedReasoningEfforts: ['default', 'high', 'max'],
      chat: { model: 'a', context_window_tokens: 5000, region: 'eu', max_tokens: 32_000 },
      compress: { model: 'a', max_tokens: 3200 },
    },
    { apiFormat: 'anthropic', isProxy: true, chat: { temperature: 0 }, compress: { model: 'a' } },
  ]);
  // An empty catalogue changes nothing, so even 'proxy-gone' stays.
  expect(mergeModelsWithServerProxyModels(listed, [])).toEqual({ models: listed, issues: [] });
});

test('a catalogue that names no model to summarise with is reported, and no model is made up', () => {
  const { models, issues } = mergeModelsWithServerProxyModels(
    [],
    [
      { id: 'a', name: 'A' },
      { id: 'b', name: 'B' },
    ],
  );
  // With neither a compress model nor a default, each model summarises for itself.
  expect(models.map(({ compress }) => compress.model)).toEqual(['a', 'b']);
  expect(issues.map(describeModelCatalogIssue)).toEqual([
    expect.stringContaining(
      "edition 'standard': compressModelId is not declared anywhere — expected the served catalog to flag a row",
    ),
  ]);
});
