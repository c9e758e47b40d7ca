import { expect, test } from 'vitest';
import { extendScope, namesInTemplate, resolve, resolveText, safeEvaluate } from './uiExpression';

const FAILED = 'failed';

const scope = {
  nodes: 8,
  tier: 'pro',
  lift: 0.3,
  flat: 0,
  guests: 6,
  bought: ['牛肉', '土豆'],
  field: '',
  typed: '12',
  item: { name: 'Oak', size: { height: 20 } },
  数量: 3,
};

test.each([
  // Taken from the samples that come with the app.
  ["fmt(nodes * (tier == 'pro' ? 1450 : 780))", '11,600'],
  ["'+'+lift+' pt'", '+0.3 pt'],
  ["flat>0 ? '+'+flat+' pt' : '—'", '—'],
  ['fixed(guests*0.33,1)', '2.0'],
  ['guests > 8', false],
  ['join(bought)', '牛肉, 土豆'],
  // Operator precedence and order.
  ['2 + 3 * 4 - 10 / 5', 12],
  ['10 - 4 - 3', 3],
  ['-(2 + 1) * -2', 6],
  ['false ? 1 : true ? 2 : 3', 2],
  ['!flat && nodes >= 8 || missing', true],
  // Access to members.
  ["item.size['height'] + item.name.length", 23],
  ['bought[1]', '土豆'],
  ['item.missing', undefined],
  ['item.missing.deeper', undefined],
  ['数量 + 1', 4],
  // Numbers that fields contain as texts.
  ['typed * 2', 24],
  ['typed == 12', true],
  ['field + 5 + 3', 8],
  ["'Hi, ' + field", 'Hi, '],
  ['fixed(-0.01, 1)', '0.0'],
  ['fmt(nodes / 0)', '—'],
  ['max(round(2.6), min(4, 9))', 4],
])('%s gives %j', (expression, value) => {
  expect(safeEvaluate(expression, scope, FAILED)).toStrictEqual(value);
});

test.each([
  '',
  'nodes +',
  'nodes nodes',
  'missing',
  '7d',
  '2024-05-01',
  'Roast beef',
  'constructor',
  '__proto__',
  'toString()',
  "fixed.constructor('return 1')()",
  'nodes = 3',
  '`text`',
  "'open",
  '('.repeat(900) + ')'.repeat(900),
  `${'1+'.repeat(1500)}1`,
])('%s is not evaluated', (expression) => {
  expect(safeEvaluate(expression, scope, FAILED)).toBe(FAILED);
});

test('inherited members are ignored, and own members with the same names are found', () => {
  for (const name of ['constructor', '__proto__', 'valueOf']) {
    expect(safeEvaluate(`item.${name}`, scope, FAILED)).toBeUndefined();
    expect(safeEvaluate(`'text'.${name}`, scope, FAILED)).toBeUndefined();
    const extended = extendScope(scope, Object.fromEntries([[name, 5]]));
    expect(safeEvaluate(name, extended, FAILED)).toBe(5);
    expect(safeEvaluate('nodes', extended, FAILED)).toBe(8);
  }
});

test('a text that keeps growing is abandoned quickly', () => {
  const long = { text: 'x'.repeat(30_000), list: Array.from({ length: 60_000 }, () => '') };
  expect(safeEvaluate('text + text', long, FAILED)).toBe(FAILED);
  expect(safeEvaluate("join(list, '')", long, FAILED)).toBe(FAILED);
  expect(resolveText('{text}'.repeat(20_000), long).length).toBeLessThan(200_000);
  for (const piece of ["{'a", '{"', "{\\'"]) resolveText(piece.repeat(100_000), long);
  const rows = Array.from({ length: 20_000 }, (_, row) => ({ row }));
  resolveText("{rows}{rows + ''}".repeat(10_000), { rows });
  expect(safeEvaluate('text * 1', { text: `${'1'.repeat(200_000)}x` }, FAILED)).toBeNaN();
});

test.each([
  ['{guests} people, {fixed(guests*0.33,1)} kg', '6 people, 2.0 kg'],
  ["{tier == '}' ? 1 : 2}", '2'],
  ['{bought}', '牛肉, 土豆'],
  ['{0.1 + 0.2}', '0.3'],
  // A text stays unchanged where it contains no expression, or one that can't be computed.
  ['{ "a": 1 }, {missing} and {unclosed', '{ "a": 1 }, {missing} and {unclosed'],
  [undefined, ''],
  [null, ''],
  [12.5, '12.5'],
])('the template %j reads %j', (template, text) => {
  expect(resolveText(template, scope)).toBe(text);
});

test('a text of one braced expression returns the value itself', () => {
  expect(resolve('{bought}', scope)).toBe(scope.bought);
  expect(resolve(' {guests * 2} ', scope)).toBe(12);
  expect(resolve('{guests} of {nodes}', scope)).toBe('6 of 8');
  expect(resolve('{missing}', scope)).toBe('{missing}');
  expect(resolve(scope.item, scope)).toBe(scope.item);
});

test('the names that a template looks up are known', () => {
  expect(namesInTemplate("{fixed(a*0.2,1)} of {b.c ? 'd' : e[f]} and {true}")).toEqual(['a', 'b', 'e', 'f']);
});
