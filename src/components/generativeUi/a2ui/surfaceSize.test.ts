import { expect, test } from 'vitest';
import { templateLimit } from './surfaceSize';

const surfaceOf = (itemSize: number, isNested = false) => {
  const parts = Array.from({ length: itemSize }, (_, index) => ({ id: `part${index}`, component: 'Text' }));
  const children = { componentId: isNested ? 'inner' : 'item', path: '/items' };
  return {
    surfaceId: 'people',
    revision: 0,
    sendDataModel: false,
    dataModel: { items: Array.from({ length: 300 }, (_, index) => index) },
    components: new Map(
      [
        { id: 'root', component: 'List', children },
        { id: 'inner', component: 'List', children: { componentId: 'item', path: '/items' } },
        { id: 'item', component: 'Card', children: parts.map(({ id }) => id) },
        ...parts,
      ].map((component) => [component.id, component]),
    ),
  };
};

test.each([
  ['has items of 25 components', surfaceOf(25), 200],
  ['is nested', surfaceOf(1, true), 50],
])('a template that %s repeats enough of them', (_, surface, maxItems) => {
  expect(templateLimit(surface)).toBe(maxItems);
});
