/*
 * Checks which models survive a variant's lock and the absence of managed models, and which id
 * then becomes the default.
 */
import { expect, test } from 'vitest';
import { STANDARD_VARIANT } from '@/config/buildVariant';
import { LlmProfileSchema } from './llmProfile';
import {
  filterModelsForBuildVariant,
  filterProxyModelsForAuth,
  preferredNorvoDefaultModelId,
} from './modelFilters';

/**
 * The set's entries must be trimmed and in lower case, because the filter normalises only the
 * model's side before it looks them up.
 */
const locked = {
  ...STANDARD_VARIANT,
  lockedModelIds: new Set(['flash']),
  lockedModelBaseUrlFragment: 'api.lab',
  defaultModelId: 'flash',
};

/**
 * A `chat` in `change` replaces the whole object, so such a case has to repeat both of its fields.
 */
const model = (id: string, change: object = {}) =>
  LlmProfileSchema.parse({ id, chat: { model: 'flash', base_url: 'https://api.lab/v1' }, ...change });

// The first model passes despite its blanks and capital. The others break one condition each, in
// turn the served name, the address, the route and the id.
test('a variant with locked models keeps only those, at the vendor it names', () => {
  const models = [
    model(' Flash '),
    model('flash', { chat: { model: 'pro', base_url: 'https://api.lab/v1' } }),
    model('flash', { chat: { model: 'flash', base_url: 'https://elsewhere/v1' } }),
    model('flash', { isProxy: true }),
    model('pro'),
  ];
  expect(filterModelsForBuildVariant(models, locked)).toEqual([models[0]]);
  expect(filterModelsForBuildVariant(models, STANDARD_VARIANT)).toEqual(models);
});

test('without managed models the subscriptions stay, however they are marked', () => {
  const models = [
    model('own'),
    model('proxy-x', { isProxy: true }),
    model('sub-claude:opus', { isProxy: true }),
    model('plan', { isProxy: true, isSubscription: true }),
  ];
  expect(filterProxyModelsForAuth(models, false).map(({ id }) => id)).toEqual([
    'own',
    'sub-claude:opus',
    'plan',
  ]);
  expect(filterProxyModelsForAuth(models, true)).toEqual(models);
});

test("the variant's own default goes before the stored one", () => {
  const models = [{ id: 'a' }, { id: 'b' }, { id: 'flash' }];
  expect(preferredNorvoDefaultModelId(models, 'b', locked)).toBe('flash');
  // Without "flash" in the list the first model wins; the stored "b" is not tried, although it is
  // there.
  expect(preferredNorvoDefaultModelId(models.slice(0, 2), 'b', locked)).toBe('a');
  expect(preferredNorvoDefaultModelId(models, 'b')).toBe('b');
  expect(preferredNorvoDefaultModelId([], 'b')).toBe('');
});
