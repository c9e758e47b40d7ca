/**
 * Simulates nearby home agent boxes, and the phone's Bluetooth that finds them. The controls page and tests
 * determine how long each step of a box takes, and how it requests access to an account.
 */
import {
  ORLET_CRED_UUID,
  ORLET_ENROLL_UUID,
  ORLET_SCAN_UUID,
  ORLET_SERVICE_UUID,
  ORLET_STATUS_UUID,
} from '@/orlet/provisionProtocol';
import type { BluetoothCentral, BluetoothDevice, BluetoothState } from '@/platform/bluetoothCentral';
import { errorText } from '@/utils/errorText';
import { asJsonObject, parseJson } from '@/utils/json';
import { createKeyedListeners, createListeners } from '@/utils/listeners';

/** Every network refuses this password. */
export const WRONG_PASSWORD = 'wrong';

/**
 * The box reports `url` first and then waits for `approval`. If that rejects, the enrollment fails
 * with the text of the error.
 */
export type PracticeSignIn = { url: string; approval: Promise<unknown> };

type Surroundings = {
  /** Resolves when a box has joined a network, finished a scan, or prepared its sign-in. */
  work: () => Promise<void>;
  askToSignIn: () => Promise<PracticeSignIn>;
};

/**
 * The initial list of every box. It is shared between them, so a box must replace its list rather
 * than change it.
 */
const NETWORKS = [
  { s: 'Willow House', r: 88, sec: 'WPA2' },
  { s: 'Allotment guests', r: 61, sec: '--' },
  { s: 'Number 12', r: 27, sec: 'WPA1 WPA2' },
];
const FOUND_LATER = { s: 'Potting shed', r: 45, sec: 'WPA3' };

/**
 * A box is driven by writes to the credentials characteristic and answers through notifications.
 * Joining a network leads on to enrollment, and `plugIn` starts enrollment directly. The latest
 * value of each characteristic is kept, so a client can read it as well as subscribe to it.
 */
export class PracticeBox {
  networks = NETWORKS;
  /** All writes, unchanged. */
  readonly written: Uint8Array[] = [];
  private readonly values = new Map<string, string>();
  private readonly subscribers = createKeyedListeners<string, [value: Uint8Array]>('practice box');
  /**
   * Text received so far that isn't a complete JSON message yet.
   */
  private unread = '';
  private decoder = new TextDecoder();

  constructor(
    readonly device: BluetoothDevice,
    private readonly surroundings: Surroundings,
  ) {}

  /** Connects the box by cable, so that it needs no Wi-Fi. */
  plugIn(): Promise<void> {
    return this.enroll();
  }

  /**
   * The network list is serialized at the time of reading, so a finished rescan shows up in the
   * next read without a notification.
   */
  read(characteristic: string): Uint8Array {
    const value =
      characteristic === ORLET_SCAN_UUID ? JSON.stringify(this.networks) : this.values.get(characteristic);
    return new TextEncoder().encode(value ?? '');
  }

  subscribe(characteristic: string, onValue: (value: Uint8Array) => void): () => void {
    return this.subscribers.subscribe(characteristic, onValue);
  }

  /** Sends the value unchanged, so that tests can simulate a faulty box. */
  notify(characteristic: string, value: string): void {
    // Stored before it is sent, so a subscriber that reads the characteristic in its callback gets
    // the new value.
    this.values.set(characteristic, value);
    this.subscribers.emit(characteristic, new TextEncoder().encode(value));
  }

  async write(characteristic: string, value: Uint8Array): Promise<void> {
    if (characteristic !== ORLET_CRED_UUID) throw new Error('Not writable');
    this.written.push(value);
    // A message may arrive in several writes, split at any byte. In stream mode the decoder holds
    // back an incomplete character, such as the first of the two bytes of "é", until the next
    // write completes it.
    this.unread += this.decoder.decode(value, { stream: true });
    const message = parseJson(this.unread);
    // The rest of the message is still to come.
    if (message === undefined) return;
    // Cleared before any waiting, so a write that arrives during a scan begins a new message.
    this.unread = '';
    const { cmd, ssid, psk } = asJsonObject(message);
    if (cmd === 'rescan') {
      await this.surroundings.work();
      // Compared by reference, so a second rescan doesn't add the network twice.
      if (!this.networks.includes(FOUND_LATER)) this.networks = [...this.networks, FOUND_LATER];
    } else if (cmd === 'enroll') {
      // Only a failed enrollment can be started again. In any other state the command has no
      // effect. Neither this nor joining is awaited, so the write finishes early and progress
      // arrives as notifications.
      if (this.enrollment() === 'failed') void this.enroll();
    } else void this.join(String(ssid), String(psk));
  }

  /**
   * Derived from the last value sent, so a value that a test passes to `notify` counts too.
   */
  enrollment(): unknown {
    return asJsonObject(parseJson(this.values.get(ORLET_ENROLL_UUID))).state;
  }

  /**
   * Reports 'connecting', then 'connected' or 'failed'. A wrong password ends here, before any
   * enrollment.
   */
  private async join(ssid: string, password: string): Promise<void> {
    const report = (status: object) => this.notify(ORLET_STATUS_UUID, JSON.stringify({ ...status, ssid }));
    report({ state: 'connecting' });
    await this.surroundings.work();
    if (password === WRONG_PASSWORD) return report({ state: 'failed', err: '' });
    report({ state: 'connected', ip: '192.168.1.42/24' });
    await this.enroll();
  }

  /**
   * Reports 'starting', 'waiting' with the address, and then 'bound'. An error while asking for
   * the sign-in or awaiting approval becomes a 'failed' report instead of a rejection.
   */
  private async enroll(): Promise<void> {
    const report = (state: object) => this.notify(ORLET_ENROLL_UUID, JSON.stringify(state));
    report({ state: 'starting' });
    await this.surroundings.work();
    try {
      const { url, approval } = await this.surroundings.askToSignIn();
      report({ state: 'waiting', url });
      await approval;
      report({ state: 'bound' });
    } catch (error) {
      report({ state: 'failed', err: errorText(error) });
    }
  }
}

export type PracticeBluetooth = ReturnType<typeof createPracticeBluetooth>;

export function createPracticeBluetooth(boxes: readonly PracticeBox[]) {
  const states = createListeners<[BluetoothState]>('practice Bluetooth');
  const scans = createListeners<[device: BluetoothDevice | null, error?: unknown]>('practice scan');
  const connected = new Set<PracticeBox>();
  let state: BluetoothState = 'on';

  // Its methods read `practice`, declared further down, only when they are called. Tests can
  // therefore replace `refused` and `connecting` at any time.
  const central: BluetoothCentral = {
    requestPermissions: async () => practice.refused,
    state: async () => state,
    watchState(onState) {
      onState(state);
      return states.subscribe(onState);
    },
    scan(_options, onDevice, onError) {
      const stop = scans.subscribe((device, error) => (device ? onDevice(device) : onError(error)));
      // Boxes that are bound or connected aren't announced. The others are reported at once,
      // before the caller has received the function that stops the scan.
      for (const box of boxes) if (box.enrollment() !== 'bound' && !connected.has(box)) onDevice(box.device);
      return stop;
    },
    async connect(id, { service }) {
      const box = boxes.find(({ device }) => device.id === id);
      // Awaited before the checks, so a pending promise holds up every connection attempt, and a
      // rejected one makes it fail.
      await practice.connecting;
      if (!box || service !== ORLET_SERVICE_UUID) throw new Error('Device not found');
      connected.add(box);
      return {
        read: async (characteristic) => box.read(characteristic),
        write: (characteristic, value) => box.write(characteristic, value),
        subscribe: (characteristic, onValue) => box.subscribe(characteristic, onValue),
        // A closed box can be found again by the next scan. A scan that is already running isn't
        // told.
        close: async () => void connected.delete(box),
      };
    },
  };

  const practice = {
    central,
    /** The permission that the user refuses. */
    refused: null as Awaited<ReturnType<BluetoothCentral['requestPermissions']>>,
    /** Resolves when a connection is established. */
    connecting: Promise.resolve(),
    switchTo(next: BluetoothState): void {
      // Set before the listeners run, so that `state()` agrees with what they receive.
      state = next;
      states.emit(next);
    },
    advertise: (device: BluetoothDevice) => scans.emit(device),
    // The missing device is what makes a running scan call `onError` instead of `onDevice`.
    failScan: (error: unknown) => scans.emit(null, error),
    isScanning: () => scans.size() > 0,
    connections: () => connected.size,
  };
  return practice;
}
