/** The vault of one machine: whether it is open, and the passwords and keys that its agents use by name. */
import { useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { useStore } from 'zustand';
import type { SecretPrompt } from '@/attention/secretPrompt';
import { preflightSecretPrompt } from '@/attention/secretPromptOperations';
import { secretPromptStore } from '@/attention/secretPromptStore';
import { SettingsCard } from '@/components/settings/SettingsCard';
import { ActivityIndicator } from '@/components/ui/ActivityIndicator';
import { LoadErrorState } from '@/components/ui/LoadErrorState';
import { SettingsPage, SettingsSection } from '@/components/ui/page/SettingsPage';
import { SearchField } from '@/components/ui/SearchField';
import { SegmentedTabs } from '@/components/ui/SegmentedTabs';
import { Text } from '@/components/ui/Text';
import { useAction } from '@/hooks/useAction';
import { useKeyedLoad } from '@/hooks/useKeyedLoad';
import { useMachineReturn } from '@/hooks/useMachineReturn';
import { useNow } from '@/hooks/useNow';
import { Modal } from '@/modal';
import { hasLocalDaemon } from '@/platform/localDaemon';
import { VAULT_PLUGIN_ID } from '@/sync/ops/profileCredentials';
import {
  useAllMachines,
  useDaemonSupports,
  useLocalMachineId,
  useMachine,
  usePageMachine,
} from '@/sync/store/machineHooks';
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
import {
  filterVaultEntries,
  type RevealBlock,
  revealBlock,
  sortVaultEntries,
  type VaultOrder,
} from '@/sync/vault/vaultEntryList';
import {
  canOfferLegacyImport,
  SECRET_REVEAL_CAPABILITY,
  type VaultEntry,
  vaultState,
} from '@/sync/vault/vaultRecords';
import { importedVaultUnlockRequest, vaultSetupRequest } from '@/sync/vault/vaultTexts';
import { t } from '@/text';
import { PresentationFailure } from '@/text/presentationFailure';
import { ui } from '@/theme/sizeTokens';
import { machineName } from '@/utils/machineName';
import { SecureInputPrompt } from './SecureInputPrompt';
import { useRevealedValue } from './useRevealedValue';
import { VaultActionButton } from './VaultActionButton';
import { VaultCard } from './VaultCard';
import { VaultEntryRow } from './VaultEntryRow';
import {
  askNewSecret,
  askPurpose,
  confirmSecretDeletion,
  reenterRequest,
  storeRequest,
  unlockRequest,
} from './vaultEntryFlows';

export type SecretsSettingsPanelProps = {
  routeMachineId?: string;
  /** The secret that an agent waits for, and for which the user came here. */
  requestId?: string;
  /** Whether the page is in front. */
  focused?: boolean;
};

/** What the user is typing, for which machine. */
type OpenInput = {
  machineId: string;
  request: SecureInputRequest;
  /** What the entry is for, to be noted once it is stored. */
  purpose?: { id: string; text: string };
};

export function SecretsSettingsPanel({
  routeMachineId,
  requestId,
  focused = true,
}: SecretsSettingsPanelProps) {
  const pageMachineId = usePageMachine(routeMachineId);
  const prompt = useWaitingPrompt(requestId, routeMachineId);
  const machineId = requestId ? (prompt?.machineId ?? undefined) : pageMachineId;

  const vault = useKeyedLoad(machineId, async (id) => {
    const [status, entries] = await Promise.all([fetchVaultStatus(id), fetchVaultEntries(id)]);
    return { status, entries };
  });
  useMachineReturn(machineId, () => void vault.reload());
  const { data, error, loading, reload } = vault;
  const state = vaultState(data?.status ?? null);
  const machine = useMachine(machineId);
  const severalMachines = useAllMachines().length > 1;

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
  // It may have been locked elsewhere.
  const values = useRevealedValue(machineId, focused && state === 'unlocked');
  const { run, busy, isBusy } = useAction({ key: machineId });
  const act = (operation: () => Promise<unknown>, onDone: () => unknown = reload, row?: string) =>
    void run(operation, { row, onDone, failureTitle: t('errors.operationFailed') });
  const open = (request: SecureInputRequest, purpose?: OpenInput['purpose']) => {
    if (machineId) setInput({ machineId, request, purpose });
  };

  const create = () => {
    if (!requestId) return open(vaultSetupRequest());
    if (!prompt) return;
    let needsVault = false;
    act(
      async () => {
        needsVault = (await preflightSecretPrompt(prompt)) === 'uninitialized';
      },
      () => (needsVault ? open(vaultSetupRequest()) : reload()),
    );
  };
  const lock = (id: string) => {
    values.hideAll();
    act(() => lockVault(id));
  };
  const importEarlier = (id: string) =>
    void run(() => importLegacyVault(id), {
      failureTitle: t('errors.operationFailed'),
      onDone: async () => {
        await reload();
        open(importedVaultUnlockRequest());
      },
    }).then((isDone) => {
      if (!isDone) void reload();
    });
  const reveal = async (id: string) => {
    if (block) return;
    if (values.revealed?.id === id) return values.hideAll();
    const unlockFirst = () => open(unlockRequest(t('settingsUi.revealUnlockFirst')));
    if (state === 'locked') return unlockFirst();
    const show = values.expect(id);
    act(
      async () => {
        const result = await revealVaultEntry(id);
        if (result.ok) return show(result.value);
        if (result.code !== 'locked')
          return Modal.alert(t('errors.operationFailed'), revealFailure(result.code));
        await reload();
        unlockFirst();
      },
      () => {},
      id,
    );
  };
  const add = async (entries: readonly VaultEntry[]) => {
    const secret = await askNewSecret(entries);
    if (!secret) return;
    const { id, purpose } = secret;
    open(storeRequest(id), purpose === null ? undefined : { id, text: purpose });
  };
  const describe = async (machine: string, entry: VaultEntry) => {
    const purpose = await askPurpose(entry);
    if (purpose !== null) act(() => describeVaultEntry(machine, entry.id, purpose));
  };
  const remove = async (machine: string, id: string) => {
    if (!(await confirmSecretDeletion(id))) return;
    values.hideAll();
    act(() => deleteVaultEntry(machine, id));
  };
  const copy = async () => {
    const value = values.revealed?.value;
    if (!value) return;
    Modal.alert(t((await copyWithAutoClear(value)) ? 'settingsUi.copiedValue' : 'settingsUi.copyFailed'));
  };
  const finishInput = async ({ machineId: machine, purpose }: OpenInput) => {
    // What shows may just have been replaced.
    values.hideAll();
    // The value is stored: without its purpose too, which can be added later.
    if (purpose) await describeVaultEntry(machine, purpose.id, purpose.text).catch(() => {});
    await reload();
  };

  return (
    <SettingsPage
      title={t('settingsUi.secrets')}
      subtitle={t('settingsUi.secretsHint')}
      contentStyle={styles.page}
      testID="screen-settings-secrets"
    >
      {!machineId && !requestId && <Note text={t('settingsUi.noMachine')} testID="secrets-no-machine" />}
      {error && !loading && (
        <View testID="secrets-error">
          <LoadErrorState
            variant="banner"
            error={error}
            humanMessage={error instanceof PresentationFailure ? error.message : undefined}
            onRetry={reload}
          />
        </View>
      )}
      {loading && !data && <ActivityIndicator size="small" />}
      {!!requestId && (
        <Note
          text={t(machineId ? 'settingsSweep.vaultWaiting' : 'settingsSweep.vaultExpired')}
          testID="secrets-request"
        />
      )}
      {machineId && data && state && (
        <>
          {severalMachines && (
            <Text style={styles.note} testID="secrets-machine">
              {machineName(machine ?? { id: machineId })}
            </Text>
          )}
          <VaultCard
            state={state}
            busy={busy}
            onCreate={create}
            onUnlock={() => open(unlockRequest())}
            onLock={() => lock(machineId)}
            onImport={canImport ? () => importEarlier(machineId) : null}
          />
          {state !== 'uninitialized' && (
            <Entries entries={data.entries} block={block} onAdd={() => void add(data.entries)}>
              {(entry) => (
                <VaultEntryRow
                  key={entry.id}
                  entry={entry}
                  block={block}
                  value={values.revealed?.id === entry.id ? values.revealed.value : null}
                  revealing={isBusy(entry.id)}
                  busy={busy}
                  onReveal={() => void reveal(entry.id)}
                  onCopy={() => void copy()}
                  onReenter={() => open(reenterRequest(entry.id))}
                  onDescribe={() => void describe(machineId, entry)}
                  onDelete={() => void remove(machineId, entry.id)}
                />
              )}
            </Entries>
          )}
        </>
      )}
      {input && input.machineId === machineId && (
        <SecureInputPrompt
          request={input.request}
          machineId={machineId}
          pluginId={VAULT_PLUGIN_ID}
          onClose={() => {
            setInput(null);
            // The machine may have done it, though its answer was lost.
            void reload();
          }}
          onCompleted={() => void finishInput(input)}
        />
      )}
    </SettingsPage>
  );
}

/** The request that led here, while it still waits for this machine. */
function useWaitingPrompt(requestId: string | undefined, machineId: string | undefined): SecretPrompt | null {
  const prompt = useStore(secretPromptStore, ({ prompts }) => prompts.find(({ id }) => id === requestId));
  const now = useNow(undefined, !!prompt);
  return prompt && machineId && prompt.machineId === machineId && prompt.deadlineAt > now ? prompt : null;
}

function Entries({
  entries,
  block,
  onAdd,
  children,
}: {
  entries: readonly VaultEntry[];
  block: RevealBlock | null;
  onAdd: () => void;
  children: (entry: VaultEntry) => React.ReactNode;
}) {
  const [search, setSearch] = useState('');
  const [order, setOrder] = useState<VaultOrder>('name');
  const shown = sortVaultEntries(filterVaultEntries(entries, search), order);
  return (
    <SettingsSection title={t('settingsUi.entryCount', { count: entries.length })} style={styles.entries}>
      <View style={styles.bar}>
        <SearchField
          compact
          value={search}
          onChangeText={setSearch}
          placeholder={t('settingsUi.searchSecrets')}
          autoCapitalize="none"
          autoCorrect={false}
          containerStyle={styles.search}
          testID="secrets-search"
        />
        <VaultActionButton
          icon="add"
          tone="accent"
          label={t('settingsUi.add')}
          onPress={onAdd}
          testID="secrets-add"
        />
      </View>
      <View style={styles.bar}>
        <Text style={styles.count} testID="secrets-match-count">
          {t('settingsUi.matchCount', { matched: shown.length, total: entries.length })}
        </Text>
        <SegmentedTabs
          items={[
            { key: 'name', label: t('settingsUi.sortByName') },
            { key: 'recent', label: t('settingsUi.sortByRecent') },
          ]}
          active={order}
          onChange={setOrder}
          testIdPrefix="secrets-sort"
        />
      </View>
      {block === 'remote' && entries.length > 0 && (
        <Text style={styles.count} testID="secrets-reveal-remote-hint">
          {t('settingsUi.revealOnlyOnComputerHint')}
        </Text>
      )}
      {entries.length === 0 && <Note text={t('settingsUi.emptyVault')} testID="secrets-empty" />}
      {entries.length > 0 && shown.length === 0 && (
        <Note text={t('settingsUi.noMatches')} testID="secrets-no-matches" />
      )}
      {shown.map(children)}
    </SettingsSection>
  );
}

function Note({ text, testID }: { text: string; testID: string }) {
  return (
    <SettingsCard testID={testID}>
      <Text style={styles.note}>{text}</Text>
    </SettingsCard>
  );
}

function revealFailure(code: RevealFailure): string {
  if (code === 'agent-driving') return t('settingsUi.revealAgentDriving');
  return t(code === 'not-owner-gui' ? 'settingsUi.revealOnlyOnComputerHint' : 'settingsUi.revealFailed');
}

const styles = StyleSheet.create((theme) => ({
  page: { gap: ui.space[4] },
  entries: { gap: ui.space[3] },
  bar: { flexDirection: 'row', alignItems: 'center', gap: ui.space[3] },
  search: { flex: 1, minWidth: 0 },
  count: { ...ui.type.caption, flex: 1, color: theme.colors.textSecondary },
  note: { ...ui.type.bodySmall, color: theme.colors.textSecondary },
}));
