/** Finds home agent boxes over Bluetooth, and leads one through joining a network and entering an account. */
import { type BluetoothCentral, type BluetoothDevice, bluetoothCentral } from '@/platform/bluetoothCentral';
import { errorText } from '@/utils/errorText';
import {
  type BoxStatus,
  decodeBoxStatus,
  decodeEnroll,
  decodeWifiList,
  type EnrollState,
  encodeCredentialChunks,
  encodeEnrollCmd,
  encodeRescan,
  type FoundBox,
  ORLET_CRED_UUID,
  ORLET_ENROLL_UUID,
  ORLET_NAME_PREFIX,
  ORLET_SCAN_UUID,
  ORLET_SERVICE_UUID,
  ORLET_STATUS_UUID,
  pickBox,
  upsertFound,
  type WifiNetwork,
} from './provisionProtocol';

const POWER_ON_TIMEOUT_MS = 4_000;
const FIND_WINDOW_MS = 8_000;
const CONNECT_TIMEOUT_MS = 15_000;
const JOIN_TIMEOUT_MS = 60_000;
const ENROLL_TIMEOUT_MS = 90_000;
/** The largest part of a value that one packet carries; a chunk of credentials fits. */
const MTU_BYTES = 247;

/** These texts are the same in every language. */
const TEXTS = {
  nearbyDevicesRefused: '需要「附近的设备」权限才能找到盒子',
  locationRefused: '需要定位权限才能搜索蓝牙设备',
  unsupported: '这台手机不支持蓝牙低功耗',
  unauthorized: '请在系统设置里允许本 App 使用蓝牙',
  off: '请打开手机蓝牙',
  notFound: '附近没有找到盒子。确认盒子已通电、没插网线，再靠近一点',
  notConnected: '连不上盒子：',
  joinTimeout: '盒子太久没有回应，请重试',
  notSent: '发送失败：',
  enrollTimeout: '盒子太久没有准备好登录请求，请重试',
};

export type ProvisionErrorCode = 'permission' | 'unsupported' | 'bluetooth-off' | 'io' | 'not-found';

/** Its message is meant for the user. */
export class ProvisionError extends Error {
  override readonly name = 'ProvisionError';

  constructor(
    readonly code: ProvisionErrorCode,
    message: string,
  ) {
    super(message);
  }
}

type JoinResult = Extract<BoxStatus, { state: 'connected' | 'failed' }>;
type EnrollResult = Extract<EnrollState, { state: 'waiting' | 'bound' | 'failed' }>;

/** An open connection to one box. */
export type BoxHandle = {
  name: string;
  readNetworks(): Promise<WifiNetwork[]>;
  /** The networks after the box has looked for them again. */
  rescan(): Promise<WifiNetwork[]>;
  /** A box that could not join the network is a result, not a failure. */
  join(
    ssid: string,
    password: string,
    onStatus?: (status: BoxStatus) => void,
    timeoutMs?: number,
  ): Promise<JoinResult>;
  readEnroll(): Promise<EnrollState>;
  /** Has the box prepare its sign-in request, where it hasn't begun, and waits for the request. */
  awaitEnroll(onState?: (state: EnrollState) => void, timeoutMs?: number): Promise<EnrollResult>;
  /** Never fails. */
  close(): Promise<void>;
};

let replacement: BluetoothCentral | undefined;

/** Puts another central in the phone's place; for tests and the page of controls. */
export function replaceBluetoothCentral(other: BluetoothCentral | undefined): void {
  replacement = other;
}

const central = (): BluetoothCentral => replacement ?? bluetoothCentral();

export async function ensurePermissions(): Promise<void> {
  const refused = await central().requestPermissions();
  if (refused === 'nearby-devices') throw new ProvisionError('permission', TEXTS.nearbyDevicesRefused);
  if (refused === 'location') throw new ProvisionError('permission', TEXTS.locationRefused);
}

export async function waitPoweredOn(timeoutMs = POWER_ON_TIMEOUT_MS): Promise<void> {
  const state = await central().state();
  if (state === 'on') return;
  if (state === 'unsupported') throw new ProvisionError('unsupported', TEXTS.unsupported);
  const unauthorized = new ProvisionError('permission', TEXTS.unauthorized);
  if (state === 'unauthorized') throw unauthorized;
  await waitOnce<void>(
    timeoutMs,
    ({ fail }) => fail(new ProvisionError('bluetooth-off', TEXTS.off)),
    ({ end, fail }) =>
      central().watchState((next) => {
        if (next === 'on') end();
        else if (next === 'unauthorized') fail(unauthorized);
      }),
  );
}

/**
 * Keeps looking for boxes until the returned function is called. The list is reported when a box has joined it or the
 * order has changed, and not for every new strength of a signal.
 */
export async function watchBoxes(
  onBoxes: (boxes: readonly FoundBox[]) => void,
  onError: (error: ProvisionError) => void,
): Promise<() => void> {
  await ensurePermissions();
  await waitPoweredOn();
  let isStopped = false;
  let found: readonly FoundBox[] = [];
  const stopScan = central().scan(
    { repeats: true },
    (device) => {
      const name = nameOf(device);
      if (isStopped || !name) return;
      const known = found;
      found = upsertFound(known, { id: device.id, name, rssi: device.rssi });
      const isSameOrder = found.length === known.length && found.every(({ id }, at) => id === known[at]?.id);
      if (!isSameOrder) onBoxes(found);
    },
    (error) => {
      if (!isStopped) onError(new ProvisionError('io', errorText(error)));
    },
  );
  return () => {
    isStopped = true;
    stopScan();
  };
}

/** The box of that name as soon as it is seen; without a name the nearest one once the time has passed. */
export async function findBox(
  wantedName?: string | null,
  windowMs = FIND_WINDOW_MS,
): Promise<BluetoothDevice> {
  await ensurePermissions();
  await waitPoweredOn();
  const seen = new Map<string, { name: string; rssi: number | null; device: BluetoothDevice }>();
  return waitOnce<BluetoothDevice>(
    windowMs,
    ({ end, fail }) => {
      const picked = pickBox([...seen.values()], wantedName);
      if (picked) end(picked.device);
      else fail(new ProvisionError('not-found', TEXTS.notFound));
    },
    ({ end, fail }) =>
      central().scan(
        { repeats: false },
        (device) => {
          const name = nameOf(device);
          if (!name?.startsWith(ORLET_NAME_PREFIX)) return;
          seen.set(device.id, { name, rssi: device.rssi, device });
          if (name === wantedName) end(device);
        },
        (error) => fail(new ProvisionError('io', errorText(error))),
      ),
  );
}

export function openBoxById(id: string, name: string): Promise<BoxHandle> {
  return openBox({ id, name, localName: name });
}

export async function openBox(device: Omit<BluetoothDevice, 'rssi'>): Promise<BoxHandle> {
  const options = { service: ORLET_SERVICE_UUID, timeoutMs: CONNECT_TIMEOUT_MS, mtu: MTU_BYTES };
  const connection = await central()
    .connect(device.id, options)
    .catch((error) => {
      throw new ProvisionError('io', TEXTS.notConnected + errorText(error));
    });
  const read = async (characteristic: string) => decodeText(await connection.read(characteristic));
  const send = (value: Uint8Array) => connection.write(ORLET_CRED_UUID, value);
  const readNetworks = async () => decodeWifiList(await read(ORLET_SCAN_UUID));
  const readEnroll = async () => decodeEnroll(await read(ORLET_ENROLL_UUID));

  return {
    name: nameOf(device) || ORLET_NAME_PREFIX,
    readNetworks,
    async rescan() {
      await send(encodeRescan());
      return readNetworks();
    },
    join: (ssid, password, onStatus, timeoutMs = JOIN_TIMEOUT_MS) =>
      waitOnce<JoinResult>(
        timeoutMs,
        ({ fail }) => fail(new ProvisionError('io', TEXTS.joinTimeout)),
        ({ end, fail }) => {
          const unsubscribe = connection.subscribe(ORLET_STATUS_UUID, (value) => {
            const status = decodeBoxStatus(decodeText(value));
            onStatus?.(status);
            if (status.state === 'connected' || status.state === 'failed') end(status);
          });
          const sendAll = async () => {
            for (const chunk of encodeCredentialChunks(ssid, password)) await send(chunk);
          };
          sendAll().catch((error) => fail(new ProvisionError('io', TEXTS.notSent + errorText(error))));
          return unsubscribe;
        },
      ),
    readEnroll,
    awaitEnroll: (onState, timeoutMs = ENROLL_TIMEOUT_MS) =>
      waitOnce<EnrollResult>(
        timeoutMs,
        ({ fail }) => fail(new ProvisionError('io', TEXTS.enrollTimeout)),
        ({ end, isOver }) => {
          const handleState = (state: EnrollState) => {
            // The first read may arrive after a notification has ended the wait.
            if (isOver()) return;
            onState?.(state);
            if (state.state !== 'offline' && state.state !== 'starting') end(state);
          };
          const unsubscribe = connection.subscribe(ORLET_ENROLL_UUID, (value) =>
            handleState(decodeEnroll(decodeText(value))),
          );
          const begin = async () => {
            const state = await readEnroll();
            handleState(state);
            // An old failure has ended this wait, but the command still has the box start over for the next one.
            if (state.state === 'offline' || state.state === 'failed') await send(encodeEnrollCmd());
          };
          // A box that can't be reached sends no state either, so the wait ends with its timeout.
          begin().catch(() => {});
          return unsubscribe;
        },
      ),
    close: () => connection.close().catch(() => {}),
  };
}

type Wait<Result> = {
  end(result: Result): void;
  fail(error: ProvisionError): void;
  isOver(): boolean;
};

/** Settles once, by whatever comes first. `begin` returns the function that stops what it has started. */
function waitOnce<Result>(
  timeoutMs: number,
  expire: (wait: Wait<Result>) => void,
  begin: (wait: Wait<Result>) => () => void,
): Promise<Result> {
  return new Promise((resolve, reject) => {
    let isOver = false;
    let release: (() => void) | undefined;
    const finish = () => {
      if (isOver) return false;
      isOver = true;
      clearTimeout(timer);
      release?.();
      return true;
    };
    const wait: Wait<Result> = {
      end: (result) => finish() && resolve(result),
      fail: (error) => finish() && reject(error),
      isOver: () => isOver,
    };
    const timer = setTimeout(() => expire(wait), timeoutMs);
    release = begin(wait);
    // It may have ended before there was anything to release.
    if (isOver) release();
  });
}

function nameOf({ localName, name }: Pick<BluetoothDevice, 'localName' | 'name'>): string | null {
  return localName || name;
}

function decodeText(bytes: Uint8Array): string {
  return new TextDecoder().decode(bytes);
}
