/** Bluetooth Low Energy from the side that looks for devices and connects to them. Only phones have it. */

/** What a device advertises of itself. */
export type BluetoothDevice = {
  id: string;
  name: string | null;
  localName: string | null;
  /** In dBm. */
  rssi: number | null;
};

export type BluetoothState = 'on' | 'off' | 'unauthorized' | 'unsupported' | 'unknown';

/** An open connection to one service of a device, whose characteristics are named by their UUIDs. */
export type BluetoothConnection = {
  /** A missing value reads as no bytes. */
  read(characteristic: string): Promise<Uint8Array>;
  /** Resolves once the device has acknowledged the bytes. */
  write(characteristic: string, value: Uint8Array): Promise<void>;
  /** Calls back for every notification that carries a value. Returns the function that ends the subscription. */
  subscribe(characteristic: string, onValue: (value: Uint8Array) => void): () => void;
  close(): Promise<void>;
};

export type ConnectOptions = { service: string; timeoutMs: number; mtu: number };

export type BluetoothCentral = {
  /** Requests the permission that Android demands first. Resolves to the one that was refused, or to null. */
  requestPermissions(): Promise<'nearby-devices' | 'location' | null>;
  /** Waits while the state is unknown, as it is until the user has answered iOS's question for the permission. */
  state(): Promise<BluetoothState>;
  /** Calls back with the current state first. Returns the function that ends the subscription. */
  watchState(onState: (state: BluetoothState) => void): () => void;
  /** Reports every device around, with `repeats` each time that it advertises itself. Returns the function that stops the scan. */
  scan(
    options: { repeats: boolean },
    onDevice: (device: BluetoothDevice) => void,
    onError: (error: unknown) => void,
  ): () => void;
  connect(id: string, options: ConnectOptions): Promise<BluetoothConnection>;
};

const unsupported = () => Promise.reject(new Error('Bluetooth is not supported'));

const noCentral: BluetoothCentral = {
  requestPermissions: async () => null,
  state: async () => 'unsupported',
  watchState(onState) {
    onState('unsupported');
    return () => {};
  },
  scan: () => () => {},
  connect: unsupported,
};

export function bluetoothCentral(): BluetoothCentral {
  return noCentral;
}
