import { expect, test } from 'vitest';
import {
  classifyHumanError,
  classifyTerminalFailure,
  containsRawDetail,
  headlineFor,
  tenantPoolExhaustedText,
} from './humanError';

test.each([
  [undefined, 'failed'],
  ['ETIMEDOUT', 'network'],
  ['Request timed out', 'stillRunning'],
  ['Network quota exceeded', 'quota'],
  ['status 402', 'quota'],
  ['error 4021', 'failed'],
  ['tool failed: permission denied', 'permission'],
  ['NOTSIGNEDIN', 'modelUnavailable'],
  ['tenant_inactive_soon', 'failed'],
  ['The model x-1 is not available', 'modelUnavailable'],
  ['model not found', 'failed'],
  ['the model said\nfile not found', 'failed'],
  ['当前模型暂时不可用', 'modelUnavailable'],
])('%j is %s', (text, kind) => {
  expect(classifyHumanError(text)).toBe(kind);
});

test('work that has ended is never still running', () => {
  expect(classifyTerminalFailure('timed out')).toBe('failed');
});

test('a megabyte that begins a pattern over and over is classified within the time of a test', () => {
  expect(classifyHumanError('model profile 模型'.repeat(70_000))).toBe('failed');
});

test.each([
  ['{"a":1} {"code":"tenant_pool_exhausted","error":"Back at \\"9\\"\\nsharp"}', 'Back at "9"\nsharp'],
  ['{"error":"团队订阅额度暂时用完了，明天恢复 \\x"}', '团队订阅额度暂时用完了，明天恢复 \\x'],
  ['tenant_pool_exhausted', null],
  ['{"error":"something else"}', null],
])('the sentence about the pool in %s', (text, sentence) => {
  expect(tenantPoolExhaustedText(text)).toBe(sentence);
});

test('only an id counts as raw detail in any letter case', () => {
  const texts = ['0A1B2C3D-0000-4000-8000-000000000000', 'E_QUOTA', 'e_quota', '[task failed]'];
  expect(texts.map(containsRawDetail)).toEqual([true, true, false, false]);
});

test('a titled failure gives its reason only when there is one', () => {
  expect(headlineFor('failed', 'Backup')).toBe("Backup didn't finish");
  expect(headlineFor('toolFailed', 'Backup')).toBe("Backup didn't finish: One step didn't work");
});
