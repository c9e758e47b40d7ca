/** One card for a secret: asks the machine whether it can take it, makes its vault ready, and hands over what is typed. */
import { createStore, type StoreApi } from 'zustand/vanilla';
import { isMachineThisComputer } from '@/sync/daemonTransport';
import { onMachineReturn } from '@/sync/machines/machineReturns';
import { mayReplaceSecret } from '@/sync/vault/mayReplaceSecret';
import type { SecureInputRequest } from '@/sync/vault/secureInput';
import { importLegacyVault } from '@/sync/vault/vaultClient';
import { importedVaultUnlockRequest, vaultSetupRequest } from '@/sync/vault/vaultRequests';
import { t } from '@/text';
import { captureUiFailure, PresentationFailure, type UiFailure } from '@/text/presentationFailure';
import { isRequestGoneError } from './cardProtocol';
import { noteAnsweredSecret } from './nextSecret';
import type { SecretPrompt, SecretPromptPreflightState } from './secretPrompt';
import {
  answerSecretPrompt,
  cancelSecretPrompt,
  isSecretPromptProcessed,
  preflightSecretPrompt,
  preflightSecretPromptDetail,
  settledStatusOf,
  UnconfirmedSecret,
  wasSecretPromptSubmitted,
} from './secretPromptOperations';
import { secretPromptStore } from './secretPromptStore';

export type SecretPromptPhase =
  | SecretPromptPreflightState
  | 'checking'
  /** The machine could not be checked. */
  | 'unavailable'
  | 'submitted'
  /** Settled in another way. */
  | 'processed';

export type SecretPromptCardState = {
  value: string;
  busy: boolean;
  error: UiFailure | null;
  phase: SecretPromptPhase;
  /** Asks for what creates or unlocks the vault, before the secret itself can be typed. */
  vaultRequest: SecureInputRequest | null;
  legacyVaultAvailable: boolean;
  isThisComputer: boolean;
};

export type SecretPromptRun = {
  state: StoreApi<SecretPromptCardState>;
  /** Starts the run and returns the function that ends it. Later answers are ignored. */
  open: () => () => void;
  check: (options?: { isQuiet?: boolean }) => Promise<void>;
  submit: () => Promise<void>;
  decline: () => Promise<void>;
  openVault: () => Promise<void>;
  importVault: () => Promise<void>;
};

export function createSecretPromptRun(prompt: SecretPrompt): SecretPromptRun {
  const needsCheck = prompt.sink === 'vault' || prompt.durableRequest;
  const state = createStore<SecretPromptCardState>(() => ({
    value: '',
    busy: false,
    error: null,
    phase: wasSecretPromptSubmitted(prompt) ? 'submitted' : needsCheck ? 'checking' : 'ready',
    vaultRequest: null,
    legacyVaultAvailable: false,
    isThisComputer: false,
  }));
  const set = (change: Partial<SecretPromptCardState>) => state.setState(change);
  const isDone = () => ['submitted', 'processed'].includes(state.getState().phase);
  const finish = (phase: 'submitted' | 'processed') =>
    set({ phase, value: '', vaultRequest: null, error: null });

  let step = 0;
  /** Starts a step and returns a function that says whether it is still the latest. */
  const begin = () => {
    const own = ++step;
    return () => own === step;
  };
  /** True once a value was sent whose receipt the machine never confirmed. */
  let mayHaveValue = false;

  /** The agent has chosen the name under which the vault keeps the value. */
  const mayStore = async () => {
    const { sink, name } = prompt;
    const machineId = prompt.machineId ?? secretPromptStore.getState().routing.localMachineId;
    if (sink !== 'vault' || !name || !machineId) return true;
    // What the vault has under the name may be this very value. The machine takes no second one for the request.
    if (mayHaveValue && (await settledStatusOf(prompt))) return true;
    return (await mayReplaceSecret(machineId, name)) !== null;
  };

  const explain = async (failure: unknown, isCurrent: () => boolean) => {
    const isProcessed =
      isRequestGoneError(failure) || (await isSecretPromptProcessed(prompt).catch(() => false));
    if (!isCurrent()) return;
    if (isProcessed) finish('processed');
    else set({ phase: 'unavailable', error: captureUiFailure(failure) });
  };

  /** With `isQuiet`, the buttons stay in place until the answer has come. */
  const check = async ({ isQuiet = false } = {}) => {
    if (isDone()) return;
    const isCurrent = begin();
    if (!isQuiet) set({ value: '', phase: 'checking' });
    try {
      const { state: phase, legacyVaultAvailable } = await preflightSecretPromptDetail(prompt);
      if (isCurrent()) set({ phase, legacyVaultAvailable, error: null });
    } catch (error) {
      await explain(error, isCurrent);
    }
  };

  return {
    state,
    check,

    open() {
      if (needsCheck) void check();
      const checkAgain = () => {
        if (['checking', 'unavailable'].includes(state.getState().phase)) void check();
      };
      const stops = [
        onMachineReturn(prompt.machineId ? [prompt.machineId] : [], checkAgain),
        // Until the machine beside the app is known, its requests are looked for across the network.
        secretPromptStore.subscribe(({ routing }, before) => {
          if (routing.localMachineId !== before.routing.localMachineId) checkAgain();
        }),
      ];
      let isOpen = true;
      if (prompt.machineId) {
        void isMachineThisComputer(prompt.machineId).then((isThisComputer) => {
          if (isOpen) set({ isThisComputer });
        });
      }
      return () => {
        isOpen = false;
        for (const stop of stops) stop();
        begin();
        set({ value: '' });
      };
    },

    async submit() {
      const { value, busy, phase } = state.getState();
      if (phase !== 'ready' || busy || !value) return;
      const own = step;
      const isCurrent = () => own === step;
      noteAnsweredSecret(prompt);
      set({ busy: true, error: null });
      try {
        if (!(await mayStore()) || !isCurrent()) return;
        await answerSecretPrompt(prompt, value);
        if (isCurrent()) finish('submitted');
      } catch (error) {
        if (error instanceof UnconfirmedSecret) mayHaveValue = true;
        const isGone = isRequestGoneError(error);
        const settled = await settledStatusOf(prompt).catch(() => null);
        if (!isCurrent()) return;
        // Only a value whose fate was unknown can be the one with which the request was answered.
        if (mayHaveValue && (settled === 'answered' || isGone)) finish('submitted');
        else if (settled || isGone) finish('processed');
        else set({ error: sendingFailure(error) });
      } finally {
        set({ busy: false });
      }
    },

    async decline() {
      if (isDone() || state.getState().busy) return;
      noteAnsweredSecret(prompt);
      set({ value: '', busy: true, error: null });
      try {
        await cancelSecretPrompt(prompt);
        // The card behind the prompt may be updated only later.
        finish('processed');
      } catch (error) {
        if (isRequestGoneError(error)) finish('processed');
        else set({ error: captureUiFailure(error) });
      } finally {
        set({ busy: false });
      }
    },

    async openVault() {
      const isCurrent = begin();
      try {
        const phase = await preflightSecretPrompt(prompt);
        if (!isCurrent()) return;
        set({ phase });
        if (phase === 'uninitialized') set({ vaultRequest: setupRequest() });
        if (phase === 'locked') set({ vaultRequest: unlockRequest() });
      } catch (error) {
        await explain(error, isCurrent);
      }
    },

    async importVault() {
      const { machineId } = prompt;
      if (!machineId) return;
      const isCurrent = begin();
      try {
        await importLegacyVault(machineId);
        if (!isCurrent()) return;
        const vaultRequest = importedVaultUnlockRequest();
        set({ legacyVaultAvailable: false, phase: 'locked', error: null, vaultRequest });
      } catch (error) {
        if (isCurrent()) set({ error: captureUiFailure(error) });
      }
    },
  };
}

function sendingFailure(error: unknown): UiFailure {
  // The request is still open, so there is nothing else to look at.
  if (error instanceof UnconfirmedSecret) return new PresentationFailure('i18nWobba.answerUnconfirmed');
  return captureUiFailure(error);
}

/** Both look their texts up whenever they are read, so that an open dialog follows the language. */
function setupRequest(): SecureInputRequest {
  const { action, minLength } = vaultSetupRequest();
  return {
    action,
    minLength,
    get title() {
      return t('i18nLive.createVault');
    },
    get message() {
      return t('i18nLive.setupHint');
    },
    get placeholder() {
      return t('i18nLive.setMaster');
    },
    get confirmationPlaceholder() {
      return t('i18nLive.confirmMaster');
    },
    get submitLabel() {
      return t('i18nLive.createVault');
    },
  };
}

function unlockRequest(): SecureInputRequest {
  return {
    action: 'unlock',
    get title() {
      return t('i18nLive.unlockVault');
    },
    get submitLabel() {
      return t('i18nLive.unlock');
    },
  };
}
