// biome-ignore-all lint/suspicious/noTemplateCurlyInString: these are the templates of surfaces
import { expect, test } from 'vitest';
import {
  BASIC_CATALOG_ID,
  inferComponentCatalogId,
  MCP_CATALOG_ID,
  NORVO_WORKBENCH_CATALOG_ID,
} from './catalogs';
import {
  evaluateChecks,
  evaluateDynamicValue,
  evaluateSyncFunctionCall,
  interpolateFormatString,
} from './functions';

const CONTEXT = {
  dataModel: {
    nodes: 8,
    tier: 'pro',
    name: '',
    stops: [{ city: 'Bergen' }, { city: 'Oslo' }],
    ...JSON.parse('{"__proto__": "own"}'),
  },
  scopePath: '/stops/1',
  itemIndex: 1,
  allowActivation: false,
};

const call = (name: string, args: object) => evaluateSyncFunctionCall({ '@call': name, args }, CONTEXT);

test.each<[string, object, unknown]>([
  ['@index', { offset: 1 }, 2],
  ['required', { value: 0 }, true],
  ['required', { value: '  ' }, false],
  ['required', { value: [] }, false],
  ['regex', { value: 'x-12', pattern: '\\d+' }, true],
  ['regex', { value: 'x', pattern: '\\d+' }, false],
  ['regex', { value: 'x', pattern: '[' }, false],
  ['regex', { value: `${'a'.repeat(40)}!`, pattern: '^(a+)+$' }, true],
  ['length', { value: 'four', min: 2, max: 4 }, true],
  ['length', { value: 'fives', min: 2, max: 4 }, false],
  ['length', { value: 12345, max: 4 }, false],
  ['numeric', { value: '12', min: 10 }, true],
  ['numeric', { value: 'twelve' }, false],
  ['email', { value: ' ann@example.com ' }, true],
  ['email', { value: 'ann@example' }, false],
  ['formatNumber', { value: 1234.5, decimals: 2 }, '1,234.50'],
  ['formatNumber', { value: 1234.5, decimals: 2, grouping: false }, '1234.50'],
  ['formatNumber', { value: 1234.5678 }, '1,234.568'],
  ['formatCurrency', { value: 9.5 }, '$9.50'],
  ['formatCurrency', { value: 9.5, decimals: 9 }, '$9.500000'],
  ['formatCurrency', { value: 9.5, currency: 'euros' }, 'EUROS 9.50'],
  ['formatDate', { value: '2024-03-05T07:08:00Z', format: 'YYYY-MM-DD HH:mm' }, '2024-03-05 07:08'],
  ['formatDate', { value: '2024-03-05 23:30', format: 'DD.MM. HH:mm' }, '05.03. 23:30'],
  ['formatDate', { value: '2024-03-05T01:00+0200', format: 'ISO' }, '2024-03-04T23:00:00.000Z'],
  ['formatDate', { value: 'soon' }, 'soon'],
  ['pluralize', { count: 0, one: 'night', other: 'nights' }, 'nights'],
  ['pluralize', { count: 1, other: 'nights' }, 'nights'],
  ['pluralize', { value: 1, one: 'night', other: 'nights' }, 'night'],
  ['and', {}, true],
  ['or', { values: [0, '0'] }, true],
  ['not', { value: '' }, true],
  ['split', { value: ' a , b ' }, ['a', 'b']],
  ['split', { value: '' }, []],
  ['regexCapture', { value: 'A-12', pattern: '(\\w)-(\\d+)', group: 2 }, '12'],
  ['regexCapture', { value: 'A-12', pattern: '\\d+' }, '12'],
  ['regexCapture', { value: 'A', pattern: '\\d+' }, null],
  ['transformData', { data: [1, 2], expr: "join(data) + '/' + nodes" }, '1, 2/8'],
  ['transformData', { data: [1, 2], query: 'nonsense(' }, [1, 2]],
  ['calc', { expr: "fmt(nodes * (tier == 'pro' ? 1450 : 780))" }, '11,600'],
  ['calc', { expr: 'nodes + index', nodes: 1 }, 2],
  ['calc', { expr: 'nowhere' }, null],
  ['constructor', { value: 1 }, undefined],
])('%s of %o', (name, args, result) => {
  expect(call(name, args)).toEqual(result);
});

test.each([
  ['${/nodes} nodes in ${city}', '8 nodes in Oslo'],
  ['¥${cost} ${ }', '¥7 '],
  ['${/stops/0}', '{"city":"Bergen"}'],
  ['\\${/nodes} ${toString}', '${/nodes} '],
  ['${/__proto__}', 'own'],
])('the template %s', (value, result) => {
  expect(call('formatString', { value, cost: 7 })).toBe(result);
});

test('templates and addresses of any length are parsed quickly', () => {
  const stops = Array.from({ length: 5000 }, (_, stop) => ({ stop }));
  const filled = interpolateFormatString(
    '${/stops}'.repeat(10_000),
    {},
    { ...CONTEXT, dataModel: { stops } },
  );
  expect(filled.length).toBeLessThan(300_000);
  const unclosed = '${'.repeat(200_000);
  expect(call('formatString', { value: `${unclosed}\\${'${'}` })).toBe(`${unclosed}${'${'}`);
  expect(call('email', { value: `a@${'.'.repeat(200_000)}@` })).toBe(false);
});

test('nested values are computed, and inherited members are ignored', () => {
  const value = {
    list: [{ '@path': 'city' }, 'a\\${b'],
    ...JSON.parse('{"__proto__": {"@path": "/nodes"}}'),
  };
  expect(JSON.stringify(evaluateDynamicValue(value, CONTEXT))).toBe('{"list":["Oslo","a${b"],"__proto__":8}');
  expect(evaluateDynamicValue({ '@path': '/constructor/name' }, CONTEXT)).toBeUndefined();
  expect(evaluateDynamicValue({ '@path': '/stops/length' }, CONTEXT)).toBeUndefined();
  expect(evaluateDynamicValue({ '@path': '' }, CONTEXT)).toEqual({ city: 'Oslo' });
});

test('a function is found whichever catalogue the call names', () => {
  const split = { '@call': 'split', catalogId: BASIC_CATALOG_ID, args: { value: 'a,b' } };
  expect(evaluateDynamicValue(split, CONTEXT)).toEqual(['a', 'b']);
});

test('checks return the messages of those that fail, and start no actions', () => {
  const required = { '@call': 'required', args: { value: { '@path': '/name' } } };
  const open = { '@call': 'openUrl', args: { url: 'https://example.com' } };
  expect(
    evaluateChecks(
      [
        { condition: required, message: 'Say who you are' },
        { condition: open },
        { condition: true, message: 'no' },
      ],
      { ...CONTEXT, allowActivation: true },
    ),
  ).toEqual({ valid: false, messages: ['Say who you are', 'Validation check failed'] });
  expect(() => call('openUrl', {})).toThrow(
    'INVALID_FUNCTION_CALL: "openUrl" requiresUserActivation and cannot run in passive evaluation',
  );
});

test.each([
  ['Chart', undefined, BASIC_CATALOG_ID, NORVO_WORKBENCH_CATALOG_ID],
  ['Chart', BASIC_CATALOG_ID, undefined, undefined],
  ['McpApp', undefined, 'unknown', MCP_CATALOG_ID],
  ['constructor', undefined, undefined, undefined],
])('the catalogue of %s, its own being %s and the surface’s %s', (type, own, surface, result) => {
  expect(inferComponentCatalogId(type, own, surface)).toBe(result);
});
