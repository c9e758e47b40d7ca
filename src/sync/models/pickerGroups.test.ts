import { expect, test } from 'vitest';
import { LlmProfileSchema } from './llmProfile';
import { modelSections, startsOpen } from './pickerGroups';

const model = (id: string, fields: object = {}) =>
  LlmProfileSchema.parse({ id, chat: { model: id }, ...fields });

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

test('a section of more than six starts closed, unless it holds the selection', () => {
  const models = Array.from({ length: 7 }, (_, index) => model(`m${index}`));
  const section = { key: 'k', title: 'T', models };
  expect(startsOpen(section, undefined)).toBe(false);
  expect(startsOpen(section, 'm3')).toBe(true);
  expect(startsOpen({ ...section, isPool: true }, undefined)).toBe(true);
  expect(startsOpen({ ...section, models: models.slice(1) }, undefined)).toBe(true);
});
