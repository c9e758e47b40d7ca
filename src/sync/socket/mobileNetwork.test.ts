/*
 * Tests how addresses and cellular generations are reduced to comparable text, and when a change
 * in them leads to a probe. The fake readers report what `device` holds, so a test moves the phone
 * by changing it. The watch remembers the last network between checks, so their order within a
 * test matters. Fake timers run the confirmation pause and the cooldown.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import {
  didMobileNetworkSignatureSwitch,
  MobileNetworkWatch,
  normalizeCellularGeneration,
  normalizeMobileIp,
} from './mobileNetwork';

/**
 * A negative generation makes its reader fail.
 */
const device = vi.hoisted(() => ({ ip: '', generation: 0 }));
vi.mock('@/platform/deviceNetwork', () => ({
  loadMobileNetModules: async () => ({
    readIpAddress: async () => device.ip,
    readCellularGeneration: () =>
      device.generation < 0 ? Promise.reject(new Error('refused')) : Promise.resolve(device.generation),
  }),
}));

// In the first case `::` stands for two zero groups, so the fourth group kept is 0.
test.each([
  ['2001:0DB8:85a3::8a2e:370:7334%wlan0', '2001:db8:85a3:0::/64'],
  ['2001:db8::', '2001:db8:0:0::/64'],
  [' 10.0.0.7 ', '10.0.0.7'],
  ['0.0.0.0', ''],
  ['fe80::1', ''],
  ['169.254.1.1', ''],
  ['::1', ''],
  ['1::2::3', ''],
  ['1:2:3', ''],
  [null, ''],
])('the address %s reads "%s"', (address, network) => {
  expect(normalizeMobileIp(address)).toBe(network);
});

test('a generation of 0 is unknown', () => {
  expect([0, null, ' Unknown ', 3].map(normalizeCellularGeneration)).toEqual(['', '', '', '3']);
});

test.each([
  ['10.0.0.7|3', '10.0.0.8|3', true],
  ['10.0.0.7|3', '10.0.0.7|4', false],
  ['|3', '10.0.0.7|3', false],
  ['|3', '|4', true],
  ['|3', '|', false],
])('from %s to %s is a switch: %s', (previous, next, isSwitch) => {
  expect(didMobileNetworkSignatureSwitch(previous, next)).toBe(isSwitch);
});

let isUp: boolean;
const probe = vi.fn();
let watch: MobileNetworkWatch;

beforeEach(() => {
  // The last probe time begins at 0, so a clock below 15,000 would hold back the first probe.
  vi.useFakeTimers({ now: 1_000_000 });
  isUp = true;
  probe.mockReset();
  watch = new MobileNetworkWatch({
    capture: () => () => isUp,
    isBusy: () => false,
    isProven: () => false,
    probe,
  });
});

afterEach(() => {
  vi.useRealTimers();
});

async function checkOn(ip: string, generation = 0): Promise<void> {
  Object.assign(device, { ip, generation });
  const check = watch.checkMobileNetworkSwitch();
  await vi.advanceTimersByTimeAsync(500);
  await check;
}

test('another network has the connection probed, at most every 15 s', async () => {
  await checkOn('', 3);
  await checkOn('10.0.0.7', -1);
  await checkOn('', 4);
  expect(probe).not.toHaveBeenCalled();

  await checkOn('10.0.0.8');
  expect(probe).toHaveBeenCalledTimes(1);
  // Within the cooldown the address is remembered without a probe, so meeting it again later is no
  // switch.
  await checkOn('10.0.0.9');
  await vi.advanceTimersByTimeAsync(15_000);
  await checkOn('10.0.0.9');
  expect(probe).toHaveBeenCalledTimes(1);
  await checkOn('10.0.0.10');
  expect(probe).toHaveBeenCalledTimes(2);
});

test.each([
  ['the address was a passing one', () => (device.ip = '10.0.0.7')],
  ['the connection has gone meanwhile', () => (isUp = false)],
  ['the connection was closed meanwhile', () => watch.forget()],
])('no probe when %s', async (_case, change) => {
  await checkOn('10.0.0.7');
  device.ip = '10.0.0.8';
  const check = watch.checkMobileNetworkSwitch();
  await vi.advanceTimersByTimeAsync(400);
  // Falls between the first sample and the confirming one at 500 ms.
  change();
  await vi.advanceTimersByTimeAsync(100);
  await check;
  expect(probe).not.toHaveBeenCalled();
});
