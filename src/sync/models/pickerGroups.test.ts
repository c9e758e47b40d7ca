/*
 * Checks how the model picker divides models into sections, what quota a section shows and which
 * sections are folded. `followSections` takes the previous folds, the sections and the chosen id
 * and returns the next folds, so the last test is a chain in which the order of calls matters.
 */
import { expect, test } from 'vitest';
import { LlmProfileSchema } from './llmProfile';
import { followSections, modelSections, type SectionFolds, sectionQuota } from './pickerGroups';
import { vendorQuotasOf } from './vendorQuota';

const model = (id: string, fields: object = {}) =>
  LlmProfileSchema.parse({ id, chat: { model: id }, ...fields });

// "kept" is reached by proxy, yet its "byok" source puts it among the user's own keys. "Garden"
// and "Garden (40% left)" are one section, since the bracket is not part of the title.
test('models stand in the sections of those who pay for them', () => {
  const sections = modelSections([
    model('own'),
    model('team', { pickerGroup: 'Team' }),
    model('sub-codex:a'),
    model('odd', { isSubscription: true }),
    model('pool-1', { isProxy: true, pickerGroup: 'Garden' }),
    model('pool-2', { isProxy: true, pickerGroup: 'Garden (40% left)' }),
    model('paid', { isProxy: true }),
    model('router:free', { isProxy: true }),
    model('kept', { isProxy: true, sourceType: 'byok' }),
  ]);
  expect(sections.map(({ title, models }) => [title, models.map(({ id }) => id).join()])).toEqual([
    ['Free models', 'router:free'],
    ['Built-in models · uses your balance', 'paid'],
    ['Garden', 'pool-1,pool-2'],
    ['Codex subscription', 'sub-codex:a'],
    ['other subscription', 'odd'],
    ['Your own keys', 'own,kept'],
    ['Team', 'team'],
  ]);
});

test('a section shows what is left of the quota behind it', () => {
  // The snapshot knows codex alone, with 74 percent used: that gives "26% left" for its
  // subscription and, through `quotaVendor`, for the own keys too. Claude has no entry and shows
  // "…".
  const quotas = vendorQuotasOf({ vendorQuota: { codex: { windows: { weekly: { usedPercent: 74 } } } } });
  const sections = modelSections([
    model('pool-1', { isProxy: true, pickerGroup: 'Garden (Team · 40% this week)' }),
    model('pool-2', { isProxy: true, pickerGroup: 'Garden', quotaSummary: 'Team · 5% this week' }),
    model('pool-3', { isProxy: true, pickerGroup: 'Orchard', quotaSummary: 'Team · 60% this week' }),
    model('sub-codex:a'),
    model('sub-claude:a'),
    model('own'),
    model('own-2', { quotaVendor: ' codex ' }),
    model('own-3', { quotaVendor: 'claude' }),
    model('plain', { pickerGroup: 'Plain' }),
  ]);
  expect(sections.map((section) => [section.title, sectionQuota(section, quotas, 'grey')?.text])).toEqual([
    ['Garden', 'Team · 40% left this week'],
    ['Orchard', 'Team · 60% left this week'],
    ['Codex subscription', '26% left'],
    ['Claude subscription', '…'],
    ['Your own keys', '26% left'],
    ['Plain', undefined],
  ]);
});

test('long sections start folded, and what is chosen unfolds them as their kind asks', () => {
  // Seven is the smallest count that folds; the group "Six" stays just below it.
  const many = (prefix: string, fields: object = {}, count = 7) =>
    Array.from({ length: count }, (_, index) => model(`${prefix}${index}`, fields));
  const sections = modelSections([
    ...many('free', { isProxy: true, isFree: true }),
    ...many('pool', { isProxy: true, pickerGroup: 'Pool' }),
    ...many('sub-codex:'),
    ...many('own'),
    ...many('six', { pickerGroup: 'Six' }, 6),
  ]);
  const foldedIn = (folds: SectionFolds) =>
    [...folds.folded]
      .filter(([, isFolded]) => isFolded)
      .map(([key]) => key)
      .join();
  // Copies the map, because `withFree` and `withOwn` are used again after a toggle and must keep
  // their state.
  const toggled = (folds: SectionFolds, key: string): SectionFolds => ({
    ...folds,
    folded: new Map(folds.folded).set(key, !folds.folded.get(key)),
  });

  const first = followSections(null, sections, undefined);
  // "Pool" has seven models as well but starts open.
  expect(foldedIn(first)).toBe('free,subscription:codex,default');
  // `toBe` asks for the same object, so unchanged input must not produce a fresh copy.
  expect(followSections(first, sections, undefined)).toBe(first);
  // On the first showing a chosen subscription model opens its section.
  expect(foldedIn(followSections(null, sections, 'sub-codex:1'))).toBe('free,default');

  // A free model's section can be folded again; one of the user's own keys stays open while it holds the choice.
  const withFree = followSections(first, sections, 'free3');
  expect(foldedIn(withFree)).toBe('subscription:codex,default');
  // The choice is still "free3", so only a new choice opens this section, not a repeated call.
  expect(foldedIn(followSections(toggled(withFree, 'free'), sections, 'free3'))).toContain('free');
  const withOwn = followSections(withFree, sections, 'own3');
  expect(foldedIn(withOwn)).toBe('subscription:codex');
  expect(foldedIn(followSections(toggled(withOwn, 'default'), sections, 'own3'))).toBe('subscription:codex');
  // Chosen later, the same subscription model leaves its section folded, unlike on the first
  // showing above.
  expect(foldedIn(followSections(withOwn, sections, 'sub-codex:1'))).toBe('subscription:codex');

  // Models that come after the list was first shown.
  expect(foldedIn(followSections(followSections(null, [], undefined), sections, undefined))).toBe(
    'subscription:codex,default',
  );
});
