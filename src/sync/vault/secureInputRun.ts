/**
 * One opening of the secure input dialog: gets a one-time key from the machine, pairs this device with it where that is
 * needed, and submits what the user has typed, sealed. A key serves one submission; whatever fails fetches a new one.
 */
import { createStore, type StoreApi } from 'zustand/vanilla';
import { captureUiFailure, type UiFailure } from '@/text/presentationFailure';
import { asJsonObject } from '@/utils/json';
import { readAnswer } from '../ops/envelope';
import { type DeviceTrustStore, loadIdentity } from './deviceIdentity';
import { type PairingCancelToken, startPairing } from './devicePairing';
import {
  checkSecureInput,
  type SecureInputError,
  type SecureInputRequest,
  sealSecretText,
} from './secureInput';
import {
  beginSecureInput,
  type SecureInputHandshake,
  submitAuth,
  type TrustRpc,
} from './secureInputHandshake';

type PairingStep =
  | { state: 'needed'; isStarting?: boolean }
  /** The user types the code on the machine. */
  | { state: 'code'; code: string }
  /** The machine claims that it was accepted there. */
  | { state: 'approved'; code: string; answer: (accepted: boolean) => void };

export type SecureInputState = {
  value: string;
  confirmation: string;
  handshake: SecureInputHandshake | null;
  pairing: PairingStep | null;
  error: UiFailure | SecureInputError | null;
  busy: boolean;
};

type SecureInputPorts = {
  /** To the machine that the secret is for. */
  rpc: TrustRpc;
  trust: DeviceTrustStore;
  isThisComputer: () => Promise<boolean>;
  accountId: () => string | null;
  deviceName: () => string;
  /** Called before a value is sent. If the user decides against it, this gives false, and the value stays in the field. */
  maySend?: () => Promise<boolean>;
  /** The interval at which the machine is polled for its approval of this device. */
  pairingPollMs?: number;
};

export type SecureInputRun = {
  state: StoreApi<SecureInputState>;
  /** Begins; gives the function that ends it. */
  open: () => () => void;
  verify: () => void;
  pair: () => Promise<void>;
  submit: () => Promise<void>;
};

export function createSecureInputRun({
  request,
  machineId,
  pluginId,
  ports,
  onStored,
}: {
  request: SecureInputRequest;
  machineId: string;
  pluginId: string;
  ports: SecureInputPorts;
  /** Called once the machine has the value, with the plugin's own words if it gave any. */
  onStored: (message: string | undefined) => void;
}): SecureInputRun {
  const { rpc, trust } = ports;
  const state = createStore<SecureInputState>(() => ({
    value: '',
    confirmation: '',
    handshake: null,
    pairing: null,
    error: null,
    busy: false,
  }));
  const set = (change: Partial<SecureInputState>) => state.setState(change);
  let isOpen = false;
  let attempt = 0;
  let waiting: PairingCancelToken | null = null;

  const handshake = async () => {
    const own = ++attempt;
    set({ handshake: null, pairing: null });
    const isCurrent = () => isOpen && own === attempt;
    try {
      const begun = await beginSecureInput({
        rpc,
        store: trust,
        local: await ports.isThisComputer(),
        machineId,
        accountId: ports.accountId(),
        pluginId,
        action: request.action,
      });
      if (!isCurrent()) return;
      if (begun.kind === 'error') set({ error: begun.message });
      else if (begun.kind === 'needs-pairing') set({ pairing: { state: 'needed' } });
      else set({ handshake: begun });
    } catch (error) {
      if (isCurrent()) set({ error: captureUiFailure(error) });
    }
  };

  const submitSealed = async (value: string, { challengeId, publicKey, signed }: SecureInputHandshake) => {
    const sealed = await sealSecretText(value, publicKey);
    set({ value: '', confirmation: '', handshake: null });
    const params = {
      ...request.args,
      challengeId,
      sealed,
      ...submitAuth(trust, { challengeId, signed }, pluginId, sealed),
    };
    const call = { pluginId, method: 'platform.secureInput.submit', params };
    return readAnswer(await rpc('plugin-rpc', call));
  };

  return {
    state,

    open() {
      isOpen = true;
      void handshake();
      return () => {
        isOpen = false;
        if (waiting) waiting.cancelled = true;
        const { pairing } = state.getState();
        if (pairing?.state === 'approved') pairing.answer(false);
        set({ value: '', confirmation: '', handshake: null });
      };
    },

    verify() {
      set({ error: null });
      void handshake();
    },

    async pair() {
      const { pairing } = state.getState();
      if (pairing?.state !== 'needed' || pairing.isStarting) return;
      const accountId = ports.accountId();
      if (!accountId) return set({ error: { key: 'pairSignIn' } });
      set({ error: null, pairing: { state: 'needed', isStarting: true } });
      const cancel: PairingCancelToken = { cancelled: false };
      waiting = cancel;
      const again = (error: SecureInputState['error']) => {
        if (isOpen && !cancel.cancelled) set({ pairing: { state: 'needed' }, error });
      };
      try {
        const name = ports.deviceName() || 'android';
        const started = await startPairing(rpc, trust, loadIdentity(trust), machineId, accountId, name);
        if (cancel.cancelled) return;
        const { code } = started;
        set({ pairing: { state: 'code', code } });
        const askAccepted = () =>
          new Promise<boolean>((answer) => set({ pairing: { state: 'approved', code, answer } }));
        if (!(await started.waitApproved(cancel, askAccepted, ports.pairingPollMs)))
          again({ key: 'pairExpired' });
        else if (isOpen) await handshake();
      } catch (error) {
        again(captureUiFailure(error));
      }
    },

    async submit() {
      const { value, confirmation, busy, handshake: begun } = state.getState();
      if (!value || busy || !begun) return;
      const mistake = checkSecureInput(request, value, confirmation);
      if (mistake) return set({ error: mistake });
      set({ busy: true, error: null });
      try {
        if (ports.maySend && !(await ports.maySend())) return set({ busy: false });
      } catch (failure) {
        return set({ busy: false, error: captureUiFailure(failure) });
      }
      let error: UiFailure | SecureInputError;
      try {
        const answer = await submitSealed(value, begun);
        if (answer.success === true) {
          const { message } = asJsonObject(answer.data);
          if (isOpen) onStored(typeof message === 'string' ? message : undefined);
          return;
        }
        error = answer.error || { key: 'operationFailed' };
      } catch (failure) {
        error = captureUiFailure(failure);
      }
      if (!isOpen) return;
      set({ value: '', confirmation: '', busy: false, error });
      void handshake();
    },
  };
}
