/**
 * Mocks of native code, and of nothing else: every module of src/ is the real one. Each new native library needs a mock
 * here.
 */
import { jest } from '@jest/globals';
import { Alert, AppState, Dimensions, Linking, PermissionsAndroid, Platform } from 'react-native';
import { nativeFetch } from './nativeFetch';

const WINDOW = { width: 390, height: 844, scale: 3, fontScale: 1 };

Dimensions.set({ window: WINDOW, screen: WINDOW });
AppState.currentState = 'active';
jest.spyOn(Alert, 'alert').mockImplementation(() => {});
jest.spyOn(Linking, 'getInitialURL').mockResolvedValue(null);

// React Native's own mocks never answer a measurement, and menus wait for one.
const [x, y, width, height] = [16, 300, 300, 60];
Object.assign(require('@react-native/jest-preset/jest/MockNativeMethods').default, {
  measure: (answer: (...box: number[]) => void) => answer(0, 0, width, height, x, y),
  measureInWindow: (answer: (...box: number[]) => void) => answer(x, y, width, height),
  getBoundingClientRect: () => ({
    x,
    y,
    width,
    height,
    left: x,
    top: y,
    right: x + width,
    bottom: y + height,
  }),
});

if (Platform.OS === 'ios') {
  jest.mock('react-native/Libraries/Modal/Modal', () => ({
    __esModule: true,
    default: () => {
      throw new Error('An iPhone shows no second Modal: use WindowLayer');
    },
  }));
}

// The mocks that these libraries include.
jest.mock('react-native-worklets', () => require('react-native-worklets/src/mock'));
jest.mock('react-native-reanimated', () => ({
  ...require('react-native-reanimated/mock'),
  useReducedMotion: () => false,
}));
jest.mock(
  'react-native-safe-area-context',
  () => require('react-native-safe-area-context/jest/mock').default,
);
jest.mock('react-native-keyboard-controller', () => require('react-native-keyboard-controller/jest'));

// The app is a build of its own, not the shared development app, and has no bundler to connect to.
jest.mock('expo-router/_ctx', () => ({ ctx: require('./routeFiles').routeContext }));
jest.mock('expo-constants', () => ({
  ...jest.requireActual<object>('expo-constants'),
  __esModule: true,
  default: { executionEnvironment: 'bare', expoConfig: require('./manifest').buildManifest() },
}));
jest.mock('expo/src/environment/ExpoGo', () => ({
  isRunningInExpoGo: () => false,
  getExpoGoProjectConfig: () => null,
}));
jest.mock('react-native/Libraries/Core/Devtools/getDevServer', () => ({
  __esModule: true,
  default: () => ({ url: 'http://127.0.0.1:8081/', bundleLoadedFromServer: false }),
}));

jest.mock('posthog-react-native', () => {
  throw new Error('A build without an analytics key must not load this library');
});

// The parts that Expo's own mocks lack or leave unanswered.
Object.assign(expo.modules, {
  ExpoFetchModule: nativeFetch,
  ExpoTopicSubscriptionModule: {},
  ExpoNotificationChannelManager: { setNotificationChannelAsync: async () => null },
  ExpoNotificationChannelGroupManager: {},
});
jest.mock('expo-asset', () => require('./packageFiles'));
jest.mock('expo-camera', () => ({
  CameraView: 'CameraView',
  useCameraPermissions: () => [{ granted: true }, () => {}],
}));
const PHOTO = { uri: 'file:///cache/IMG_1.HEIC', fileName: 'IMG_1.HEIC', fileSize: 4_000_000 };
jest.mock('expo-image-picker', () => ({
  launchImageLibraryAsync: async () => ({ canceled: false, assets: [PHOTO] }),
  requestCameraPermissionsAsync: async () => ({ granted: false }),
}));
jest.mock('expo-document-picker', () => ({
  getDocumentAsync: async () => ({ canceled: true, assets: null }),
}));
jest.mock('expo-image-manipulator', () => {
  const image = {
    width: 4000,
    height: 3000,
    saveAsync: async () => ({ uri: 'file:///cache/small.jpg', base64: 'AAAA' }),
    release: () => {},
  };
  const context = { resize: () => context, renderAsync: async () => image, release: () => {} };
  return { ImageManipulator: { manipulate: () => context }, SaveFormat: { JPEG: 'jpeg' } };
});
jest.mock('expo-video', () => ({
  useVideoPlayer: (source: string) => ({ source, addListener: () => ({ remove: () => {} }) }),
  VideoView: 'VideoView',
}));
jest.mock('react-native-webview', () => ({ WebView: 'WebView' }));
// The client for rooms is the real one, without any media. It gets as far as the server.
jest.mock('@livekit/react-native', () => ({
  registerGlobals: () =>
    Object.assign(globalThis, {
      RTCPeerConnection: class {
        addTransceiver() {}
      },
    }),
  setupIOSAudioManagement: () => {},
  AndroidAudioTypePresets: { communication: {} },
  AudioSession: {
    configureAudio: async () => {},
    startAudioSession: async () => {},
    stopAudioSession: async () => {},
    getAudioOutputs: async () => ['earpiece', 'speaker'],
    selectAudioOutput: async () => {},
  },
}));
// A microphone that records a tone, faster than real time.
jest.mock('react-native-audio-api', () => ({
  AudioManager: {
    requestRecordingPermissions: async () => 'Granted',
    setAudioSessionOptions: () => {},
    setAudioSessionActivity: async () => {},
    observeAudioInterruptions: () => {},
    addSystemEventListener: () => ({ remove: () => {} }),
  },
  AudioRecorder: class {
    private emitSamples = () => {};
    private timer?: ReturnType<typeof setInterval>;

    onAudioReady(_options: object, callback: (event: object) => void) {
      const samples = Float32Array.from({ length: 6144 }, (_, at) => Math.sin(at / 20) / 4);
      const buffer = { sampleRate: 48_000, getChannelData: () => samples };
      this.emitSamples = () => callback({ buffer, numFrames: samples.length });
      return { status: 'success' };
    }
    clearOnAudioReady() {
      clearInterval(this.timer);
    }
    onError() {}
    clearOnError() {}
    async start() {
      this.timer = setInterval(this.emitSamples, 20);
      return { status: 'success' };
    }
    async stop() {
      return { status: 'success' };
    }
  },
}));
// Bluetooth with one box nearby, which asks the server for access to an account.
jest.spyOn(PermissionsAndroid, 'requestMultiple').mockImplementation(async (names) => {
  const granted = names.map((name) => [name, PermissionsAndroid.RESULTS.GRANTED]);
  return Object.fromEntries(granted);
});
jest.mock('react-native-ble-plx', () => {
  const State = { PoweredOn: 'PoweredOn' };
  const toBase64 = (bytes: Uint8Array) => Buffer.from(bytes).toString('base64');
  return {
    State,
    BleManager: class {
      private readonly box = require('./nearbyBox').nearbyBox();

      state = async () => State.PoweredOn;
      startDeviceScan = async (_services: null, _options: object, listener: (...args: unknown[]) => void) =>
        listener(null, this.box.device);
      stopDeviceScan = async () => {};
      connectToDevice = async () => this.box.device;
      requestMTUForDevice = async () => this.box.device;
      discoverAllServicesAndCharacteristicsForDevice = async () => this.box.device;
      cancelDeviceConnection = async () => this.box.device;
      readCharacteristicForDevice = async (_id: string, _service: string, characteristic: string) => ({
        value: toBase64(this.box.read(characteristic)),
      });
      writeCharacteristicWithResponseForDevice = (
        _id: string,
        _service: string,
        characteristic: string,
        value: string,
      ) => this.box.write(characteristic, new Uint8Array(Buffer.from(value, 'base64')));
      monitorCharacteristicForDevice = (
        _id: string,
        _service: string,
        characteristic: string,
        listener: (...args: unknown[]) => void,
      ) => ({
        remove: this.box.subscribe(characteristic, (value: Uint8Array) =>
          listener(null, { value: toBase64(value) }),
        ),
      });
    },
  };
});
// A store whose purchases succeed at once. Only iOS may load it.
jest.mock('expo-iap', () => {
  const { Platform } = jest.requireActual<typeof import('react-native')>('react-native');
  if (Platform.OS !== 'ios') throw new Error('Only the App Store sells credit');
  let report = (_purchase: object) => {};
  return {
    purchaseUpdatedListener: (listener: typeof report) => {
      report = listener;
      return { remove: () => {} };
    },
    purchaseErrorListener: () => ({ remove: () => {} }),
    initConnection: async () => true,
    endConnection: async () => true,
    fetchProducts: async ({ skus }: { skus: string[] }) => skus.map((id) => ({ id, displayPrice: 'CN¥ 1' })),
    getAvailablePurchases: async () => [],
    finishTransaction: async () => {},
    requestPurchase: async ({
      request,
    }: {
      request: { apple: { sku: string; appAccountToken: string } };
    }) => {
      const { sku: productId, appAccountToken } = request.apple;
      const transaction = { transactionId: 'phone-1', productId, appAccountToken };
      const content = Buffer.from(JSON.stringify(transaction)).toString('base64url');
      report({ productId, purchaseState: 'purchased', purchaseToken: `practice.${content}.practice` });
    },
  };
});
jest.mock('expo-clipboard', () => ({ setStringAsync: async () => true }));
jest.mock('expo-crypto', () => ({
  getRandomBytes: (count: number) => new Uint8Array(require('node:crypto').randomBytes(count)),
  CryptoDigestAlgorithm: { SHA256: 'SHA-256' },
  digest: (algorithm: string, bytes: Uint8Array<ArrayBuffer>) =>
    require('node:crypto').webcrypto.subtle.digest(algorithm, bytes),
}));
jest.mock('expo-task-manager', () => ({ defineTask: () => {} }));
jest.mock('expo-secure-store', () => {
  const stored = new Map<string, string>();
  return {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, value: string) => void stored.set(key, value),
  };
});
