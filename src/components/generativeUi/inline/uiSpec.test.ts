import { expect, test } from 'vitest';
import { collectBindings } from './uiBindings';
import { parseUiSpec } from './uiSpec';

const parse = (document: unknown) => parseUiSpec(JSON.stringify(document));
const errorOf = (source: string) => {
  const result = parseUiSpec(source);
  return result.ok ? null : result.error;
};
const bodyOf = (source: string) => {
  const result = parseUiSpec(source);
  return result.ok ? result.spec.body : expect.fail(result.error);
};
const text = { type: 'text', value: 'hi' };

test.each([
  ['a document', { title: 'T', state: { n: 3 }, body: ['hi'] }, 'T', { n: 3 }],
  ['a document by another name', { components: ['hi'], state: [3] }, undefined, {}],
  ['a list', ['hi'], undefined, {}],
  ['a node', { type: 'TEXT', value: 'hi' }, undefined, {}],
])('%s is read', (_, document, title, state) => {
  const result = parse(document);
  expect(result).toMatchObject({ ok: true, spec: { title, state, body: [text] } });
});

test('a document with comments and trailing commas is read at the second attempt', () => {
  const source = `{ // one
    "body": [{"type": "text", "value": "https://a, ]",}, "b",],
  } // end`;
  expect(bodyOf(source)).toMatchObject([{ value: 'https://a ]' }, { value: 'b' }]);
});

const LIST_MISSING = 'ui block needs a "body" array';

test.each([
  [' ', 'empty ui block'],
  ['"text"', LIST_MISSING],
  ['{"body":{"type":"text"}}', LIST_MISSING],
  ['{"type":"row","body":[]}', 'ui block has no renderable components'],
  ['[5,{"type":"nope"}]', 'ignored a non-object component'],
  ['[{"type":"constructor"}]', 'unknown component "constructor"'],
  ['[{"type":{"toString":1}}]', 'unknown component "{"toString":1}"'],
])('%s gives an error', (source, error) => expect(errorOf(source)).toBe(error));

test("the error for invalid JSON includes the parser's message", () => {
  expect(errorOf('{"body": oops')).toMatch(/^invalid JSON: ./);
});

test('a panel has at most 400 nodes on 13 levels', () => {
  const nodes = (count: number) => JSON.stringify(Array(count).fill('x'));
  const levels = (count: number): unknown =>
    count === 1 ? 'hi' : { type: 'column', children: [levels(count - 1)] };
  expect([errorOf(nodes(400)), errorOf(JSON.stringify([levels(13)]))]).toEqual([null, null]);
  expect(errorOf(nodes(401))).toBe('too many components (>400)');
  expect(errorOf(JSON.stringify([levels(14)]))).toBe('nesting too deep');
});

test('bound controls begin with the first value in the document', () => {
  const body = bodyOf(
    JSON.stringify([
      { type: 'slider', bind: 'n', value: 5 },
      { type: 'slider', bind: 'templated', value: '{n}', min: 2 },
      {
        type: 'tabs',
        bind: 'tab',
        tabs: [
          { label: 'A', children: [{ type: 'input', bind: 'q', value: 'a' }] },
          { label: 'B', children: [{ type: 'input', bind: 'q', value: 'b' }] },
        ],
      },
      { type: 'select', bind: 'option', options: [{ label: 'A', value: 'a' }] },
      { type: 'select', bind: 'plain', options: ['x'] },
      { type: 'select', bind: 'none' },
      { type: 'select', bind: 'several', multiple: true, options: ['x'] },
      { type: 'select', bind: 'chosen', multiple: true, options: ['x', 'y'], value: 'y' },
      { type: 'input', bind: 'amount', numeric: true, value: '1000' },
      { type: 'input', bind: 'count', numeric: true, value: 20 },
      { type: 'input', bind: 'price', numeric: true },
      { type: 'stepper', bind: 'unknown', min: 1 },
      { type: 'checklist', bind: 'list', value: ['a'] },
      { type: 'toggle', bind: '__proto__', value: true },
      { type: 'toggle', bind: 'lunch' },
      { type: 'select', bind: 'rooms', options: [1, 2] },
    ]),
  );
  const seed = collectBindings(body, { n: '3', unknown: null, price: '9.5', lunch: 'true', rooms: '2' });
  expect(Object.entries(seed)).toEqual([
    ['n', 3],
    ['unknown', 1],
    ['price', 9.5],
    ['lunch', true],
    ['rooms', 2],
    ['templated', 2],
    ['tab', 'A'],
    ['q', 'a'],
    ['option', 'a'],
    ['plain', 'x'],
    ['none', null],
    ['several', []],
    ['chosen', ['y']],
    ['amount', 1000],
    ['count', 20],
    ['list', []],
    ['__proto__', true],
  ]);
});
