import { expect, test } from 'vitest';
import { parseScanTarget } from './scanTarget';

const BOX = 'https://box.norvo.example/ble';
const CODE = 'a1'.repeat(16);

test.each([
  [` norvo-login://handoff?c=${CODE}\n`, { kind: 'login-handoff', code: CODE }],
  [' pellu://terminal?key ', { kind: 'terminal', url: 'pellu://terminal?key' }],
  ['pellu://terminal?', { kind: 'terminal', url: 'pellu://terminal?' }],
  [BOX, { kind: 'orlet-provision', name: null }],
  [`${BOX}/?d=Norvo-0aF9`, { kind: 'orlet-provision', name: 'Norvo-0aF9' }],
  [`${BOX}?d=Norvo-0aF91`, { kind: 'orlet-provision', name: null }],
  [`${BOX}?d=Other-0aF9`, { kind: 'orlet-provision', name: null }],
])('the code %s is recognised', (text, target) => {
  expect(parseScanTarget(text)).toEqual(target);
});

test.each([
  BOX.replace('https', 'http'),
  `${BOX}/more`,
  BOX.replace('ble', 'BLE'),
  BOX.replace('box', 'other'),
  'https://other.example/?u=https://box.norvo.example/ble',
  'no link',
  '',
])('the code "%s" is not recognised', (text) => {
  expect(parseScanTarget(text)).toEqual({ kind: 'unknown', raw: text });
});
