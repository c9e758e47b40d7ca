import { expect, test } from 'vitest';
import { detailsHref, parseDetailItem, parseDetailsParams, readDetailItem } from './detailRoutes';

test('a URL contains the given parameters, and parsing returns them', () => {
  const landing = { id: 7, cardId: 'card' };
  const { params } = detailsHref('s', { section: 'memory', focus: null, machineId: '', landing });
  expect(params).toEqual({ id: 's', section: 'memory', landingId: '7', landingCard: 'card' });
  expect(parseDetailsParams(params)).toMatchObject({ section: 'memory', landing });
});

test.each([
  { landingId: '0', landingCard: 'c' },
  { landingId: '-2', landingCard: 'c' },
  { landingId: 'x', landingCard: 'c' },
  { landingId: '7', landingCard: '' },
  { focus: 'idle', viewMode: 'list' },
  { section: ['memory', 'memory'] },
])('invalid parameters in %j count as missing', (params) => {
  expect(Object.values(parseDetailsParams(params)).filter(Boolean)).toEqual([]);
});

test('an item from a URL is not trusted', () => {
  const unread = ['null', '[1]', '{"kind":"note"}', '7', '{', undefined].map(parseDetailItem);
  expect(unread).toEqual([null, null, null, null, null, null]);
  expect(readDetailItem('{"kind":"activity"}')).toBeNull();
  expect(readDetailItem('{"kind":"topic","topic":7}')).toBeNull();
  expect(readDetailItem('{"kind":"activity","item":{"title":"Tidied up"}}')).toMatchObject({
    item: { title: 'Tidied up', pages: [], status: 'done' },
  });
});
