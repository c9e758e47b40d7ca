import { expect, test } from 'vitest';
import { legacyPhoneSelection, phoneConversationHref } from './phoneConversationHref';

const findMainThread = (wobbaId: string) => (wobbaId === 'w 1' ? 'main' : null);

test.each([
  ['/session/a%20b', { session: 'a b' }],
  ['/session/a?session=b&machineId=m&machineId=n?x=1', { machineId: 'n', session: 'a' }],
  ['/wobba/w%201?wobba=w&machineId=m', { machineId: 'm', session: 'main' }],
  ['/wobba/w2', { session: '' }],
  ['/wobba/w2/thread/t', { session: 't' }],
  ['/', { session: '' }],
  ['/settings', null],
  ['/session/a/b', null],
  ['/session/50%', null],
  ['/wobba/50%', null],
])('%s shows on the phone’s home as %j', (href, params) => {
  expect(phoneConversationHref(href, findMainThread)).toEqual(params && { pathname: '/', params });
});

test.each([
  [{ session: 'a' }, null],
  [{ wobba: 'w 1', session: 'a' }, { session: 'a' }],
  [{ wobba: ['w 1'] }, { session: '' }],
  [{ wobba: 'w 1', session: '' }, { session: 'main' }],
  [{ wobba: 'not listed yet' }, null],
])('the earlier selection %j becomes %j', (params, selection) => {
  expect(legacyPhoneSelection(params, findMainThread)).toEqual(selection);
});
