import { expect, test } from 'vitest';
import {
  type BoxStatus,
  decodeBoxStatus,
  decodeEnroll,
  decodeWifiList,
  type EnrollState,
  encodeCredentialChunks,
  type FoundBox,
  isOpenNetwork,
  pickBox,
  upsertFound,
} from './provisionProtocol';

test('networks are listed once each, the strongest first, and rows that make no sense are left out', () => {
  const rows = [
    { s: 'weak', r: 20, sec: '--' },
    { s: 'strong', r: 80, sec: 'WPA2' },
    { s: 'weak', r: 99, sec: 'WPA2' },
    { s: '' },
    { s: 7 },
    7,
    { s: 'unmeasured', r: 'far', sec: null },
  ];
  const networks = decodeWifiList(JSON.stringify(rows));
  expect(networks).toEqual([
    { ssid: 'strong', signal: 80, security: 'WPA2' },
    { ssid: 'weak', signal: 20, security: '--' },
    { ssid: 'unmeasured', signal: 0, security: '' },
  ]);
  expect(networks.map(isOpenNetwork)).toEqual([false, true, true]);
  for (const value of ['', 'no JSON', '{"s":"a"}']) expect(decodeWifiList(value)).toEqual([]);
});

test.each<[string, BoxStatus]>([
  ['', { state: 'idle' }],
  ['{"state":"sleeping"}', { state: 'idle' }],
  ['{"state":"connecting","ssid":1}', { state: 'connecting', ssid: '' }],
  [
    '{"state":"connected","ssid":"a","ip":"10.0.0.2/24"}',
    { state: 'connected', ssid: 'a', ip: '10.0.0.2/24' },
  ],
  ['{"state":"failed","ssid":"a"}', { state: 'failed', ssid: 'a', err: '' }],
])('the status %s is read', (value, status) => {
  expect(decodeBoxStatus(value)).toEqual(status);
});

test.each<[string, EnrollState]>([
  ['no JSON', { state: 'offline' }],
  ['{"state":"starting"}', { state: 'starting' }],
  ['{"state":"waiting","url":"pellu://terminal?a"}', { state: 'waiting', url: 'pellu://terminal?a' }],
  ['{"state":"waiting","url":"https://other.example"}', { state: 'starting' }],
  ['{"state":"failed"}', { state: 'failed', err: '' }],
])('the enrolment %s is read', (value, state) => {
  expect(decodeEnroll(value)).toEqual(state);
});

test('credentials are cut by their bytes, even inside a character', () => {
  const bare = JSON.stringify({ ssid: '花园', psk: '' });
  const bareBytes = new TextEncoder().encode(bare).length;
  const sizes = (password: string) => encodeCredentialChunks('花园', password).map(({ length }) => length);
  expect(sizes('x'.repeat(180 - bareBytes))).toEqual([180]);
  expect(sizes('x'.repeat(181 - bareBytes))).toEqual([180, 1]);

  const chunks = encodeCredentialChunks('花园', '', 10);
  expect(new TextDecoder().decode(Uint8Array.from(chunks.flatMap((chunk) => [...chunk])))).toBe(bare);
  expect(() => encodeCredentialChunks('', 'x')).toThrow('ssid required');
  expect(() => encodeCredentialChunks('a', 'x', 0)).toThrow('chunk size must be positive');
});

test('boxes are ordered by their signal, and of equals the latest report comes last', () => {
  const report = (name: string, rssi: number | null) => ({ id: name, name, rssi });
  const reports = [report('Norvo-a', -60), report('Norvo-b', null), report('Norvo-c', -60), report('TV', -1)];
  const found = reports.reduce<FoundBox[]>(upsertFound, []);
  const names = (boxes: readonly FoundBox[]) => boxes.map(({ name }) => name.at(-1)).join('');
  expect(names(found)).toBe('acb');
  expect(names(upsertFound(found, report('Norvo-a', -60)))).toBe('cab');

  expect(pickBox(reports)?.name).toBe('Norvo-a');
  expect(pickBox(reports, 'Norvo-b')?.name).toBe('Norvo-b');
  expect(pickBox(reports, 'Norvo-d')).toBeNull();
  expect(pickBox(reports, 'TV')).toBeNull();
});
