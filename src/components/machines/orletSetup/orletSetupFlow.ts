/**
 * Sets up a home agent box step by step: finds it, connects it to the Wi-Fi, and adds it to the account.
 * `state` contains the progress of the current step, and a user's action has an effect only in the state that
 * offers it.
 */
import { createStore } from 'zustand/vanilla';
import { type BoxHandle, openBoxById, ProvisionError, watchBoxes } from '@/orlet/provisionClient';
import { type FoundBox, isOpenNetwork, type WifiNetwork } from '@/orlet/provisionProtocol';
import { failureWords } from '@/text/failureWords';
import { ORLET_SETUP_TEXTS as TEXTS } from './orletSetupTexts';

/** How long to wait for the box to report its sign-in. The server has approved it by then, so a missing report is no failure. */
const BOUND_TIMEOUT_MS = 60_000;

/** The step at which "try again" continues. */
export type OrletSetupRetry = 'scan' | 'pick' | 'enroll';

export type OrletSetupState =
  | { kind: 'scanning'; boxes: readonly FoundBox[] }
  | { kind: 'connecting'; box: FoundBox }
  | { kind: 'pick'; boxName: string; networks: readonly WifiNetwork[]; refreshing: boolean }
  | { kind: 'password'; boxName: string; networks: readonly WifiNetwork[]; network: WifiNetwork }
  | { kind: 'joining'; network: WifiNetwork }
  | { kind: 'enrolling'; note: string }
  | { kind: 'done'; joined: JoinedNetwork | null; alreadyBound: boolean }
  | { kind: 'error'; message: string; retry: OrletSetupRetry; isAccessRefused: boolean };

type JoinedNetwork = { ssid: string; ip: string };

type Account = {
  accessToken(): Promise<string | null>;
  /** Asks the user whether the box with this name may be added to the account. */
  confirm(boxName: string): Promise<boolean>;
  approve(token: string, link: string): Promise<void>;
  refreshMachines(): Promise<void>;
};

export type OrletSetupFlow = ReturnType<typeof createOrletSetupFlow>;

/** @param scannedName name of the box whose code was just scanned, which is opened as soon as it is found */
export function createOrletSetupFlow(account: Account, scannedName: string | null) {
  const state = createStore<OrletSetupState>(() => ({ kind: 'scanning', boxes: [] }));
  let isOnScreen = false;
  let handle: BoxHandle | null = null;
  let joined: JoinedNetwork | null = null;
  let hasOpenedScanned = false;
  /** The latest search. Its stop function is set only once the phone has granted its permissions. */
  let search: { stop?: () => void } | null = null;

  const show = (next: OrletSetupState) => {
    if (isOnScreen) state.setState(next, true);
  };
  const fail = (error: unknown, retry: OrletSetupRetry) =>
    show({
      kind: 'error',
      message: failureWords(error),
      retry,
      isAccessRefused: error instanceof ProvisionError && error.code === 'permission',
    });

  const stopSearch = () => {
    search?.stop?.();
    search = null;
  };

  const dropHandle = async () => {
    const current = handle;
    handle = null;
    await current?.close();
  };

  async function scan(): Promise<void> {
    stopSearch();
    if (!isOnScreen) return;
    show({ kind: 'scanning', boxes: [] });
    const own: typeof search = {};
    search = own;
    const failSearch = (error: unknown) => {
      if (search === own) fail(error, 'scan');
    };
    try {
      // A box can't be found while it is connected to this phone.
      await dropHandle();
      const stop = await watchBoxes((boxes) => {
        if (search !== own) return;
        show({ kind: 'scanning', boxes });
        const scanned = boxes.find(({ name }) => name === scannedName);
        if (!scanned || hasOpenedScanned) return;
        hasOpenedScanned = true;
        void open(scanned);
      }, failSearch);
      // The step may have changed or the screen closed meanwhile.
      if (search === own) own.stop = stop;
      else stop();
    } catch (error) {
      failSearch(error);
    }
  }

  async function open(box: FoundBox): Promise<void> {
    if (state.getState().kind !== 'scanning') return;
    stopSearch();
    show({ kind: 'connecting', box });
    joined = null;
    try {
      await dropHandle();
      const opened = await openBoxById(box.id, box.name);
      if (!isOnScreen) return await opened.close();
      handle = opened;
      const { state: enrollment } = await opened.readEnroll();
      // In every other state the box already has a network, for example by cable.
      if (enrollment === 'offline') showNetworks(opened, await opened.readNetworks());
      else await enroll(opened);
    } catch (error) {
      fail(error, 'scan');
    }
  }

  const showNetworks = (box: BoxHandle, networks: readonly WifiNetwork[]) =>
    show({ kind: 'pick', boxName: box.name, networks, refreshing: false });

  async function rescan(): Promise<void> {
    const shown = state.getState();
    if (shown.kind !== 'pick' || shown.refreshing) return;
    if (!handle) return scan();
    const refreshing = { ...shown, refreshing: true };
    show(refreshing);
    // If the user has chosen a network meanwhile, the list must not return.
    const isStillShown = () => state.getState() === refreshing;
    try {
      const networks = await handle.rescan();
      if (isStillShown()) show({ ...shown, networks });
    } catch (error) {
      if (isStillShown()) fail(error, 'scan');
    }
  }

  async function choose(network: WifiNetwork): Promise<void> {
    const shown = state.getState();
    if (shown.kind !== 'pick') return;
    const { boxName, networks } = shown;
    if (isOpenNetwork(network)) await join(network, '');
    else show({ kind: 'password', boxName, networks, network });
  }

  function chooseAnother(): void {
    const shown = state.getState();
    if (shown.kind !== 'password') return;
    const { boxName, networks } = shown;
    show({ kind: 'pick', boxName, networks, refreshing: false });
  }

  async function submitPassword(password: string): Promise<void> {
    const shown = state.getState();
    if (shown.kind === 'password' && password) await join(shown.network, password);
  }

  async function join(network: WifiNetwork, password: string): Promise<void> {
    const box = handle;
    if (!box) return scan();
    show({ kind: 'joining', network });
    try {
      const result = await box.join(network.ssid, password);
      if (result.state === 'failed') {
        return fail(TEXTS.notJoined(network.ssid, result.err || TEXTS.maybeWrongPassword), 'pick');
      }
      joined = { ssid: result.ssid, ip: plainBoxAddress(result.ip) };
    } catch (error) {
      return fail(error, 'scan');
    }
    await enroll(box);
  }

  async function enroll(box: BoxHandle): Promise<void> {
    const showPreparing = () => show({ kind: 'enrolling', note: TEXTS.preparing });
    showPreparing();
    try {
      const token = (await account.accessToken())?.trim();
      if (!token) return fail(TEXTS.signInFirst, 'enroll');
      const request = await box.awaitEnroll(({ state }) => {
        if (state === 'starting') showPreparing();
      });
      if (request.state === 'failed') throw new Error(TEXTS.noRequest + request.err);
      if (request.state === 'waiting') {
        // The question would otherwise appear on the next page.
        if (!isOnScreen) return;
        // Any nearby device can pretend to be a box, and would get access to the whole account.
        const isConfirmed = await account.confirm(box.name);
        if (!isOnScreen) return;
        if (!isConfirmed) return await scan();
        show({ kind: 'enrolling', note: TEXTS.approving });
        await account.approve(token, request.url);
        const answer = await box.awaitEnroll(undefined, BOUND_TIMEOUT_MS).catch(() => null);
        if (answer?.state === 'failed') throw new Error(TEXTS.notSignedIn + answer.err);
      }
      // The list also refreshes by itself from time to time.
      account.refreshMachines().catch(() => {});
      show({ kind: 'done', joined, alreadyBound: request.state === 'bound' });
      await dropHandle();
    } catch (error) {
      fail(error, 'enroll');
    }
  }

  async function retry(from: OrletSetupRetry): Promise<void> {
    const shown = state.getState();
    if (shown.kind !== 'error') return;
    const box = handle;
    if (from === 'scan' || !box) {
      hasOpenedScanned = false;
      return scan();
    }
    if (from === 'enroll') return enroll(box);
    const networks = await box.readNetworks().catch(() => null);
    // The user may have chosen another box meanwhile.
    if (state.getState() !== shown) return;
    if (networks) showNetworks(box, networks);
    else await scan();
  }

  return {
    state,
    /** Starts to search for boxes. Returns the function to call when the screen closes. */
    start(): () => void {
      isOnScreen = true;
      void scan();
      return () => {
        isOnScreen = false;
        stopSearch();
        void dropHandle();
      };
    },
    open,
    rescan,
    choose,
    chooseAnother,
    submitPassword,
    retry,
  };
}

/** Removes the prefix length from the address. */
function plainBoxAddress(ip: string): string {
  return ip.replace(/\/\d+$/, '');
}
