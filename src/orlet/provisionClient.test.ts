/*
 * Leads the provisioning client through searching, joining and enrolling against a practice box
 * and a practice Bluetooth central, which replace the phone's. Time is faked, so the client's
 * limits of 4, 8, 60 and 90 seconds pass when a test advances the clock. Advancing by zero just
 * lets pending promises settle, such as the checks that precede a scan. After each test no timer
 * may be left, which holds every wait to clearing its own.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import {
  createPracticeBluetooth,
  type PracticeBluetooth,
  PracticeBox,
  WRONG_PASSWORD,
} from '@/components/dev/practiceBox';
import { findBox, openBoxById, replaceBluetoothCentral, watchBoxes } from './provisionClient';
import { type FoundBox, ORLET_ENROLL_UUID, ORLET_STATUS_UUID } from './provisionProtocol';

const LINK = 'pellu://terminal?a2V5';
/**
 * The name is given as the advertised one, which the client prefers to the device's own.
 */
const device = (name: string | null, rssi: number | null = -50) => ({
  id: `id of ${name}`,
  name: null,
  localName: name,
  rssi,
});

let bluetooth: PracticeBluetooth;
let box: PracticeBox;
let approve: () => void;

beforeEach(() => {
  vi.useFakeTimers();
  // The executor runs at once, so approve is set before a test can call it.
  const approval = new Promise<void>((resolve) => {
    approve = resolve;
  });
  box = new PracticeBox(device('Norvo-1a2b'), {
    work: async () => {},
    askToSignIn: async () => ({ url: LINK, approval }),
  });
  bluetooth = createPracticeBluetooth([box]);
  replaceBluetoothCentral(bluetooth.central);
});

afterEach(() => {
  // Without a replacement the client turns to the phone's own central again.
  replaceBluetoothCentral(undefined);
  // Every wait must have cleared its timer.
  expect(vi.getTimerCount()).toBe(0);
  vi.useRealTimers();
});

const unexpected = () => expect.fail('Nothing was to be reported');
const open = () => openBoxById(box.device.id, 'Norvo-1a2b');
/**
 * Turns the expected rejection into a value. The handler is attached before the clock advances, so
 * an error that arrives meanwhile doesn't count as unhandled.
 */
const failure = (promise: Promise<unknown>) =>
  promise.then(
    () => expect.fail('It was done'),
    (error) => error,
  );

test('the list is reported for a new box or another order, and no longer after the stop', async () => {
  const lists: (readonly FoundBox[])[] = [];
  const stop = await watchBoxes((boxes) => lists.push(boxes), unexpected);
  // The near box wavers between -50 and -46 while the far one stays at -90, so the order holds. Of
  // 3000 advertisements just two change the list: the first sight of each named box. Those without
  // a name are dropped.
  for (let time = 0; time < 1000; time++) {
    bluetooth.advertise(device('Norvo-1a2b', -50 + (time % 5)));
    bluetooth.advertise(device('Norvo-far', -90));
    bluetooth.advertise(device(null));
  }
  expect(lists.map((boxes) => boxes.length)).toEqual([1, 2]);
  // At -10 the far box overtakes the near one, last heard at -46, and the new order is reported.
  bluetooth.advertise(device('Norvo-far', -10));
  expect(lists.at(-1)?.[0]?.name).toBe('Norvo-far');

  stop();
  expect(bluetooth.isScanning()).toBe(false);
});

test('a scan that fails is reported, and the boxes stay', async () => {
  const onError = vi.fn();
  const stop = await watchBoxes(() => {}, onError);
  bluetooth.failScan(new Error('Scanned too often'));
  expect(onError).toHaveBeenCalledWith(expect.objectContaining({ code: 'io', message: 'Scanned too often' }));
  stop();
});

test.each([
  ['nearby-devices', 'on', 'permission', '需要「附近的设备」权限才能找到盒子'],
  ['location', 'on', 'permission', '需要定位权限才能搜索蓝牙设备'],
  [null, 'unsupported', 'unsupported', '这台手机不支持蓝牙低功耗'],
  [null, 'unauthorized', 'permission', '请在系统设置里允许本 App 使用蓝牙'],
  [null, 'off', 'bluetooth-off', '请打开手机蓝牙'],
] as const)(
  'nothing is searched when %s is refused and Bluetooth is %s',
  async (refused, state, code, message) => {
    bluetooth.refused = refused;
    bluetooth.switchTo(state);
    const watching = failure(watchBoxes(unexpected, unexpected));
    // Needed for the state "off", which is given 4 seconds to change. The other rows fail before
    // any timer starts.
    await vi.advanceTimersByTimeAsync(4000);
    expect(await watching).toMatchObject({ code, message });
    expect(bluetooth.isScanning()).toBe(false);
  },
);

test('Bluetooth may be switched on while a search waits for it', async () => {
  bluetooth.switchTo('off');
  const watching = watchBoxes(() => {}, unexpected);
  // One millisecond before the limit, the wait must still be open.
  await vi.advanceTimersByTimeAsync(3999);
  bluetooth.switchTo('on');
  const stop = await watching;
  expect(bluetooth.isScanning()).toBe(true);
  stop();
});

test('a named box is found at once, and without a name the nearest when the time has passed', async () => {
  const named = findBox('Norvo-far');
  // The scan starts after the permission and power checks have settled; a box advertised earlier
  // would go unheard.
  await vi.advanceTimersByTimeAsync(0);
  // A box that is asked for by name ends the search even without a known signal strength.
  bluetooth.advertise(device('Norvo-far', null));
  expect((await named).localName).toBe('Norvo-far');

  const nearest = findBox();
  await vi.advanceTimersByTimeAsync(0);
  bluetooth.advertise(device('Norvo-near', -20));
  // Without a name the search can't end early, since a nearer box may still appear, so the whole
  // window has to pass.
  await vi.advanceTimersByTimeAsync(8000);
  expect((await nearest).localName).toBe('Norvo-near');

  const missing = failure(findBox('Norvo-gone'));
  await vi.advanceTimersByTimeAsync(8000);
  expect(await missing).toMatchObject({ code: 'not-found' });
  expect(bluetooth.isScanning()).toBe(false);
});

test('a box joins a network, asks to be let into an account, and is bound', async () => {
  const handle = await open();
  expect(await handle.readEnroll()).toEqual({ state: 'offline' });
  const before = await handle.readNetworks();
  expect(await handle.rescan()).toHaveLength(before.length + 1);

  const seen: string[] = [];
  // These 120 characters take three bytes each in UTF-8, 360 in all, so the credentials can't go
  // out in a single chunk.
  const password = '密码'.repeat(60);
  const status = await handle.join('Willow House', password, ({ state }) => seen.push(state));
  expect(status).toEqual({ state: 'connected', ssid: 'Willow House', ip: '192.168.1.42/24' });
  expect(seen).toEqual(['connecting', 'connected']);
  // The first write was the command to rescan. The credentials follow in three parts, each below
  // the 247 bytes asked for when connecting.
  expect(box.written.slice(1).map(({ length }) => length)).toEqual([180, 180, 32]);

  expect(await handle.awaitEnroll()).toEqual({ state: 'waiting', url: LINK });
  approve();
  // Gives the box time to take in the approval, so that the next wait finds it bound at its first
  // read.
  await vi.advanceTimersByTimeAsync(0);
  expect(await handle.awaitEnroll()).toEqual({ state: 'bound' });
  await handle.close();
  expect(bluetooth.connections()).toBe(0);
});

test('a refused password is a result; silence and a network without a name are failures', async () => {
  const handle = await open();
  // The status "failed" resolves the wait, so the caller can ask for another password on the same
  // connection. A rejection is left for errors in sending and for silence.
  expect(await handle.join('Willow House', WRONG_PASSWORD)).toMatchObject({ state: 'failed', err: '' });

  expect(await failure(handle.join('', ''))).toMatchObject({
    code: 'io',
    message: '发送失败：ssid required',
  });

  // From here on the box answers any write with "connecting", which neither ends the wait nor
  // extends it, so the limit of 60 seconds decides.
  box.write = async () => box.notify(ORLET_STATUS_UUID, '{"state":"connecting"}');
  const joining = failure(handle.join('Willow House', ''));
  await vi.advanceTimersByTimeAsync(60_000);
  expect(await joining).toMatchObject({ code: 'io', message: '盒子太久没有回应，请重试' });
});

test('an old failure of the enrolment ends the wait, and the box starts over', async () => {
  // Sent before the connection is opened, so the client meets this state in its first read and not
  // as a notification.
  box.notify(ORLET_ENROLL_UUID, '{"state":"failed","err":"no route"}');
  const handle = await open();
  expect(await handle.awaitEnroll()).toEqual({ state: 'failed', err: 'no route' });
  // The command to start over goes out after the first wait has already ended; this lets the box
  // receive it and answer.
  await vi.advanceTimersByTimeAsync(0);
  expect(await handle.awaitEnroll()).toEqual({ state: 'waiting', url: LINK });
});

test('an enrolment without a usable link is waited for, but not for ever', async () => {
  const handle = await open();
  const seen: string[] = [];
  const waiting = failure(handle.awaitEnroll(({ state }) => seen.push(state)));
  await vi.advanceTimersByTimeAsync(0);
  box.notify(ORLET_ENROLL_UUID, '{"state":"waiting","url":"https://other.example"}');
  // The 90 seconds count from the start of the wait, and no state that arrives meanwhile renews
  // them.
  await vi.advanceTimersByTimeAsync(90_000);
  expect(await waiting).toMatchObject({ message: '盒子太久没有准备好登录请求，请重试' });
  expect(seen).toEqual(['offline', 'starting']);
});

test('a box that is out of reach says why', async () => {
  // The central knows no device of this id, so connecting fails, and its error text is appended to
  // the client's own words.
  const opening = failure(openBoxById('unknown', 'Norvo-gone'));
  expect(await opening).toMatchObject({ code: 'io', message: '连不上盒子：Device not found' });
});
