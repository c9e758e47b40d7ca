/*
 * Finds Bluetooth Low Energy devices and exchanges bytes with them through one shared
 * `BleManager`. The library's states are mapped to the app's own, and its base64 values are
 * decoded and encoded here, so callers see neither. A scan yields devices, and connecting by id
 * yields a connection bound to that device and one service.
 */
import { PermissionsAndroid, Platform } from 'react-native';
import { BleManager, State } from 'react-native-ble-plx';
import { decodeBase64, encodeBase64 } from '@/encryption/base64';
import type {
  BluetoothCentral,
  BluetoothConnection,
  BluetoothDevice,
  BluetoothState,
  ConnectOptions,
} from './bluetoothCentral';

export type { BluetoothCentral, BluetoothConnection, BluetoothDevice, BluetoothState, ConnectOptions };

/** Android 12. Earlier versions require the location permission to search for devices. */
const NEARBY_DEVICES_API_LEVEL = 31;

/**
 * Resetting counts as unknown because it passes: `state()` waits until another state follows.
 */
const STATES: Record<State, BluetoothState> = {
  [State.PoweredOn]: 'on',
  [State.PoweredOff]: 'off',
  [State.Unauthorized]: 'unauthorized',
  [State.Unsupported]: 'unsupported',
  [State.Resetting]: 'unknown',
  [State.Unknown]: 'unknown',
};

/** Created on first use, since this alone makes iOS ask the user for permission. It lives as long as the app. */
let central: BluetoothCentral | null = null;

export function bluetoothCentral(): BluetoothCentral {
  central ??= createCentral(new BleManager());
  return central;
}

function createCentral(manager: BleManager): BluetoothCentral {
  /** The library runs one scan at a time. */
  let latestScan: object | null = null;
  const stopScan = () => {
    latestScan = null;
    // This fails only when Bluetooth is off, which also ends the scan.
    manager.stopDeviceScan().catch(() => {});
  };

  return {
    requestPermissions,
    async state() {
      const current = STATES[await manager.state()];
      // A new manager may not know its state yet. The wait has no deadline and lasts until a known
      // state arrives.
      return current === 'unknown' ? nextKnownState(manager) : current;
    },
    watchState(onState) {
      // With `true` the current state is reported too, so a watcher needn't ask for it first.
      const subscription = manager.onStateChange((state) => onState(STATES[state]), true);
      return () => subscription.remove();
    },
    scan({ repeats }, onDevice, onError) {
      // A new scan replaces the running one, whose stop function then does nothing.
      if (latestScan) stopScan();
      // An empty object gives the scan its identity. Late devices or errors of a replaced or
      // stopped scan no longer match `latestScan` and are dropped.
      const scan = {};
      latestScan = scan;
      manager
        .startDeviceScan(null, { allowDuplicates: repeats }, (error, device) => {
          if (latestScan !== scan) return;
          if (error) onError(error);
          else if (device) onDevice(device);
        })
        .catch((error) => {
          if (latestScan === scan) onError(error);
        });
      return () => {
        if (latestScan === scan) stopScan();
      };
    },
    async connect(id, { service, timeoutMs, mtu }) {
      await manager.connectToDevice(id, { timeout: timeoutMs });
      // This sends nothing to the device, so it can come before the discovery and lend its `close`
      // to the cleanup below.
      const connection = openService(manager, id, service);
      try {
        await manager.requestMTUForDevice(id, mtu);
        // The library can reach a characteristic only after this discovery, so the connection
        // isn't handed out earlier.
        await manager.discoverAllServicesAndCharacteristicsForDevice(id);
      } catch (error) {
        // A device that is connected to a phone hides from all others.
        await connection.close().catch(() => {});
        throw error;
      }
      return connection;
    },
  };
}

/**
 * Asks for the current state as well, since it may have become known between the caller's query
 * and this subscription.
 */
function nextKnownState(manager: BleManager): Promise<BluetoothState> {
  return new Promise((resolve) => {
    const subscription = manager.onStateChange((state) => {
      if (STATES[state] === 'unknown') return;
      subscription.remove();
      resolve(STATES[state]);
    }, true);
  });
}

function openService(manager: BleManager, id: string, service: string): BluetoothConnection {
  return {
    async read(characteristic) {
      const { value } = await manager.readCharacteristicForDevice(id, service, characteristic);
      return decodeBase64(value ?? '');
    },
    async write(characteristic, value) {
      // Waits for the device's acknowledgement, so a write that the device refuses rejects.
      await manager.writeCharacteristicWithResponseForDevice(
        id,
        service,
        characteristic,
        encodeBase64(value),
      );
    },
    // Errors and empty values don't reach `onValue`, so silence here doesn't prove that the device
    // is still connected.
    subscribe(characteristic, onValue) {
      const subscription = manager.monitorCharacteristicForDevice(
        id,
        service,
        characteristic,
        // Ending the subscription is reported as an error too.
        (_error, notified) => notified?.value && onValue(decodeBase64(notified.value)),
      );
      return () => subscription.remove();
    },
    async close() {
      await manager.cancelDeviceConnection(id);
    },
  };
}

/**
 * Resolves to null when nothing is missing, otherwise to the kind of permission that was refused.
 * Platforms other than Android return null at once, without asking.
 */
async function requestPermissions(): ReturnType<BluetoothCentral['requestPermissions']> {
  if (Platform.OS !== 'android') return null;
  const { ACCESS_FINE_LOCATION, BLUETOOTH_CONNECT, BLUETOOTH_SCAN } = PermissionsAndroid.PERMISSIONS;
  // Version 33 asks for scanning and connecting, version 30 for the location.
  const hasNearbyDevices = Number(Platform.Version) >= NEARBY_DEVICES_API_LEVEL;
  const wanted = hasNearbyDevices ? [BLUETOOTH_SCAN, BLUETOOTH_CONNECT] : [ACCESS_FINE_LOCATION];
  const answers = await PermissionsAndroid.requestMultiple(wanted);
  // Both permissions are needed on newer versions: one refusal is enough to report
  // 'nearby-devices'.
  if (wanted.every((name) => answers[name] === PermissionsAndroid.RESULTS.GRANTED)) return null;
  return hasNearbyDevices ? 'nearby-devices' : 'location';
}
