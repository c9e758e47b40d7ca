/*
 * Checks the name shown for a model whose id is written differently by machine, session or
 * provider, and the button's text built on it.
 */
import { expect, test } from 'vitest';
import { modelButtonText, modelDisplayName } from './modelLabel';

const model = (id: string, name: string, served = '') => ({ id, name, chat: { model: served } });

// In the row with the late name, the search by route stops at the nameless "proxy-a", so
// "router-a" is never reached. In the last row the served name is empty too and would match a
// blank id, were it not for the early return.
test.each([
  ['the same id', ' a ', [model('router-a', 'Other'), model('a', ' Alpha ')], 'Alpha'],
  ['another route', 'proxy-a', [model('b', 'Beta'), model('router-a', 'Alpha')], 'Alpha'],
  ["the provider's own name", 'proxy-a', [model('x', 'Mine', ' a ')], 'Mine'],
  ['a blank name leaves it to the next way', 'a', [model('a', ' '), model('x', 'Mine', 'a')], 'Mine'],
  ['only the first match of a way counts', 'a', [model('proxy-a', ''), model('router-a', 'Late')], 'a'],
  ['no match', 'a', [model('b', 'Beta', 'b')], 'a'],
  ['no id', ' ', [model('b', 'Beta', '')], null],
])('%s', (_way, id, models, name) => {
  expect(modelDisplayName(id, models)).toBe(name);
});

test('a button names a choice only where there is one', () => {
  expect(modelButtonText('a', [], 'Model')).toBe('Model');
  expect(modelButtonText('default', [model('a', 'Alpha')], 'Model')).toBe('Model');
  expect(modelButtonText('a', [model('a', 'Alpha')], 'Model')).toBe('Alpha');
});
