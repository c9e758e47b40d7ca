/** The vault of one machine behind its page: what it holds, and everything that the user can do with it. */
import { useState } from 'react';
import type { SecretPrompt } from '@/attention/secretPrompt';
import { preflightSecretPrompt } from '@/attention/secretPromptOperations';
import { runAction, useAction } from '@/hooks/useAction';
import { useKeyedLoad } from '@/loading/useKeyedLoad';
import { Modal } from '@/modal';
import { hasLocalDaemon } from '@/platform/localDaemon';
import { useDaemonSupports, useLocalMachineId } from '@/sync/store/machineHooks';
import { copyWithAutoClear } from '@/sync/vault/copyWithAutoClear';
import type { SecureInputRequest } from '@/sync/vault/secureInput';
import {
  deleteVaultEntry,
  describeVaultEntry,
  fetchVaultEntries,
  fetchVaultStatus,
  importLegacyVault,
  lockVault,
  type RevealFailure,
  revealVaultEntry,
} from '@/sync/vault/vaultClient';
import { revealBlock } from '@/sync/vault/vaultEntryList';
import {
  canOfferLegacyImport,
  SECRET_REVEAL_CAPABILITY,
  type VaultEntry,
  vaultState,
} from '@/sync/vault/vaultRecords';
import {
  importedVaultUnlockRequest,
  reenterRequest,
  storeRequest,
  unlockRequest,
  vaultSetupRequest,
} from '@/sync/vault/vaultRequests';
import { t } from '@/text';
import { useRevealedValue } from './useRevealedValue';
import { askNewSecret, askPurpose, confirmSecretDeletion } from './vaultEntryFlows';

/** What the secure input dialog asks for, and for which machine. */
type OpenInput = {
  machineId: string;
  request: SecureInputRequest;
  /** What the entry is for, to be noted once it is stored. */
  purpose?: { id: string; text: string };
};

export function useVault(
  machineId: string | undefined,
  {
    prompt,
    isInFront,
  }: {
    /** The request of an agent for which the vault is opened. */
    prompt: SecretPrompt | null;
    isInFront: boolean;
  },
) {
  const { data, error, loading, reload } = useKeyedLoad(machineId, async (id) => {
    const [status, entries] = await Promise.all([fetchVaultStatus(id), fetchVaultEntries(id)]);
    if (!status) throw new Error('The vault did not tell its state');
    return { status, entries };
  });
  const state = vaultState(data?.status ?? null);

  const localMachineId = useLocalMachineId();
  const targetIsLocal = !!machineId && machineId === localMachineId;
  const block = revealBlock({
    hasLocalDaemon: hasLocalDaemon(),
    targetIsLocal,
    daemonSupports: useDaemonSupports(machineId, SECRET_REVEAL_CAPABILITY),
  });
  const canImport = canOfferLegacyImport({
    legacyVaultAvailable: data?.status?.legacyVaultAvailable,
    targetIsThisComputer: hasLocalDaemon() && targetIsLocal,
  });

  const [input, setInput] = useState<OpenInput | null>(null);
  const ask = (request: SecureInputRequest, purpose?: OpenInput['purpose']) => {
    if (machineId) setInput({ machineId, request, purpose });
  };
  // The vault may have been locked elsewhere.
  const values = useRevealedValue(machineId, isInFront && state === 'unlocked');
  const { run, busy, isBusy } = useAction({ key: machineId });
  const act = async (
    operation: (machineId: string) => Promise<unknown>,
    { onDone, row }: { onDone?: () => unknown; row?: string } = {},
  ) =>
    !!machineId &&
    run(() => operation(machineId), {
      row,
      onDone: onDone ?? (() => reload()),
      failureTitle: t('errors.operationFailed'),
    });

  return {
    data,
    error,
    loading,
    reload,
    state,
    /** Why no value can be shown here, if none can. */
    block,
    canImport,
    busy,
    isBusy,
    revealed: values.revealed,
    /** What the secure input dialog asks for now. */
    input: input?.machineId === machineId ? input : null,

    create() {
      if (!prompt) return ask(vaultSetupRequest());
      let needsVault = false;
      void act(
        async () => {
          needsVault = (await preflightSecretPrompt(prompt)) === 'uninitialized';
        },
        { onDone: () => (needsVault ? ask(vaultSetupRequest()) : reload()) },
      );
    },

    unlock: () => ask(unlockRequest()),

    lock() {
      values.hideAll();
      void act(lockVault);
    },

    async importEarlier() {
      const onDone = async () => {
        await reload();
        ask(importedVaultUnlockRequest());
      };
      if (!(await act(importLegacyVault, { onDone }))) void reload();
    },

    add() {
      const onDone = (secret: Awaited<ReturnType<typeof askNewSecret>>) => {
        if (!secret) return;
        const { id, purpose, replaces } = secret;
        ask(storeRequest(id, replaces), purpose === null ? undefined : { id, text: purpose });
      };
      if (machineId) void runAction(() => askNewSecret(machineId), { onDone });
    },

    reenter: (id: string) => ask(reenterRequest(id)),

    async describe(entry: VaultEntry) {
      const purpose = await askPurpose(entry);
      if (purpose !== null) void act((machine) => describeVaultEntry(machine, entry.id, purpose));
    },

    async remove(id: string) {
      if (!(await confirmSecretDeletion(machineId, id))) return;
      values.hideAll();
      void act((machine) => deleteVaultEntry(machine, id));
    },

    /** Shows the value, or hides it when it is the one on screen. */
    reveal(id: string) {
      if (block) return;
      if (values.revealed?.id === id) return values.hideAll();
      const unlockFirst = () => ask(unlockRequest(t('settingsUi.revealUnlockFirst')));
      if (state === 'locked') return unlockFirst();
      const show = values.expect(id);
      const showValue = async () => {
        const result = await revealVaultEntry(id);
        if (result.ok) return show(result.value);
        if (result.code !== 'locked')
          return Modal.alert(t('errors.operationFailed'), revealFailure(result.code));
        await reload();
        unlockFirst();
      };
      void act(showValue, { onDone: () => {}, row: id });
    },

    async copy() {
      const value = values.revealed?.value;
      if (!value) return;
      Modal.alert(t((await copyWithAutoClear(value)) ? 'settingsUi.copiedValue' : 'settingsUi.copyFailed'));
    },

    async finishInput({ machineId: machine, purpose }: OpenInput) {
      // The value on screen may just have been replaced.
      values.hideAll();
      // The value is stored even if this fails, and its purpose can be added later.
      if (purpose) await describeVaultEntry(machine, purpose.id, purpose.text).catch(() => {});
      await reload();
    },

    closeInput() {
      setInput(null);
      // The machine may have done it, though its answer was lost.
      void reload();
    },
  };
}

function revealFailure(code: RevealFailure): string {
  if (code === 'agent-driving') return t('settingsUi.revealAgentDriving');
  return t(code === 'not-owner-gui' ? 'settingsUi.revealOnlyOnComputerHint' : 'settingsUi.revealFailed');
}
