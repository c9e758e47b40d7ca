/** The vault of one machine: whether it is open, and the passwords and keys that its agents use by name. */
import { useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { useStore } from 'zustand';
import type { SecretPrompt } from '@/attention/secretPrompt';
import { secretPromptStore } from '@/attention/secretPromptStore';
import { SecureInputPrompt } from '@/components/decisions/secret/SecureInputPrompt';
import { OnceMachinesKnown } from '@/components/machines/OnceMachinesKnown';
import { PageMachineName } from '@/components/machines/PageMachineName';
import { ActivityIndicator } from '@/components/ui/ActivityIndicator';
import { LoadErrorState } from '@/components/ui/LoadErrorState';
import { SettingsPage, SettingsSection } from '@/components/ui/page/SettingsPage';
import { SearchField } from '@/components/ui/SearchField';
import { Surface } from '@/components/ui/Surface';
import { Text } from '@/components/ui/Text';
import { useNow } from '@/hooks/useNow';
import { usePageMachine } from '@/hooks/usePageMachine';
import { VAULT_PLUGIN_ID } from '@/sync/ops/profileCredentials';
import { useIsMachineOnline } from '@/sync/store/machineHooks';
import {
  filterVaultEntries,
  type RevealBlock,
  sortVaultEntries,
  type VaultOrder,
} from '@/sync/vault/vaultEntryList';
import type { VaultEntry } from '@/sync/vault/vaultRecords';
import { t } from '@/text';
import { PresentationFailure } from '@/text/presentationFailure';
import { ui } from '@/theme/sizeTokens';
import { hasPassedFor } from '@/utils/otherClocks';
import { useVault } from './useVault';
import { VaultActionButton } from './VaultActionButton';
import { VaultCard } from './VaultCard';
import { VaultEntryRow } from './VaultEntryRow';

type SecretsSettingsPanelProps = {
  routeMachineId?: string;
  /** The secret that an agent waits for, and for which the user came here. */
  requestId?: string;
  /** Whether the page is in front. */
  focused?: boolean;
};

export function SecretsSettingsPanel({
  routeMachineId,
  requestId,
  focused = true,
}: SecretsSettingsPanelProps) {
  const pageMachineId = usePageMachine(routeMachineId);
  const prompt = useWaitingPrompt(requestId, routeMachineId);
  const machineId = requestId ? (prompt?.machineId ?? undefined) : pageMachineId;

  const vault = useVault(machineId, { prompt, isInFront: focused });
  const { data, error, loading, reload, state, block, busy, revealed, input } = vault;

  return (
    <SettingsPage
      title={t('settingsUi.secrets')}
      subtitle={t('settingsUi.secretsHint')}
      contentStyle={styles.page}
      testID="screen-settings-secrets"
    >
      {!machineId && !requestId && (
        <OnceMachinesKnown>
          <Note text={t('settingsUi.noMachine')} testID="secrets-no-machine" />
        </OnceMachinesKnown>
      )}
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
      {!!requestId &&
        (machineId ? (
          <Note text={t('settingsSweep.vaultWaiting')} testID="secrets-request" />
        ) : (
          <ExpiredRequest machineId={routeMachineId} />
        ))}
      {machineId && data && state && (
        <>
          <PageMachineName machineId={machineId} />
          <VaultCard
            state={state}
            busy={busy}
            onCreate={vault.create}
            onUnlock={vault.unlock}
            onLock={vault.lock}
            onImport={vault.canImport ? () => void vault.importEarlier() : null}
          />
          {state !== 'uninitialized' && (
            <Entries entries={data.entries} block={block} onAdd={() => void vault.add()}>
              {(entry) => (
                <VaultEntryRow
                  key={entry.id}
                  entry={entry}
                  block={block}
                  value={revealed?.id === entry.id ? revealed.value : null}
                  revealing={vault.isBusy(entry.id)}
                  busy={busy}
                  onReveal={() => vault.reveal(entry.id)}
                  onCopy={() => void vault.copy()}
                  onReenter={() => vault.reenter(entry.id)}
                  onDescribe={() => void vault.describe(entry)}
                  onDelete={() => void vault.remove(entry.id)}
                />
              )}
            </Entries>
          )}
        </>
      )}
      {input && (
        <SecureInputPrompt
          request={input.request}
          machineId={input.machineId}
          pluginId={VAULT_PLUGIN_ID}
          onClose={vault.closeInput}
          onCompleted={() => void vault.finishInput(input)}
        />
      )}
    </SettingsPage>
  );
}

/** The request that led here, while it still waits for this machine. */
function useWaitingPrompt(requestId: string | undefined, machineId: string | undefined): SecretPrompt | null {
  const prompt = useStore(secretPromptStore, ({ prompts }) => prompts.find(({ id }) => id === requestId));
  const now = useNow(undefined, !!prompt);
  const isOver = !!prompt && hasPassedFor(prompt.machineId, prompt.deadlineAt, now);
  return prompt && machineId && prompt.machineId === machineId && !isOver ? prompt : null;
}

/** After a reload, the waiting requests are known only once their machine has listed them. */
function ExpiredRequest({ machineId = '' }: { machineId: string | undefined }) {
  const isOnline = useIsMachineOnline(machineId);
  const isListed = useStore(secretPromptStore, ({ listedMachines }) => listedMachines.has(machineId));
  return (
    <OnceMachinesKnown>
      {isOnline && !isListed ? (
        <ActivityIndicator size="small" />
      ) : (
        <Note text={t('settingsSweep.vaultExpired')} testID="secrets-request" />
      )}
    </OnceMachinesKnown>
  );
}

const ORDERS = [
  { key: 'name', icon: 'text-outline', label: 'settingsUi.sortByName' },
  { key: 'recent', icon: 'time-outline', label: 'settingsUi.sortByRecent' },
] as const;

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
          value={search}
          onChangeText={setSearch}
          found={shown.length}
          placeholder={t('settingsUi.searchSecrets')}
          autoCapitalize="none"
          autoCorrect={false}
          compact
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
      <View style={[styles.bar, styles.orders]}>
        <Text style={[styles.count, styles.matches]} testID="secrets-match-count">
          {t('settingsUi.matchCount', { matched: shown.length, total: entries.length })}
        </Text>
        {ORDERS.map(({ key, icon, label }) => (
          <VaultActionButton
            key={key}
            icon={icon}
            tone={key === order ? 'accent' : 'neutral'}
            label={t(label)}
            selected={key === order}
            onPress={() => setOrder(key)}
            testID={`secrets-sort-${key}`}
          />
        ))}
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
    <Surface tone="muted" testID={testID}>
      <Text style={styles.note}>{text}</Text>
    </Surface>
  );
}

const styles = StyleSheet.create((theme) => ({
  page: { gap: ui.space[4] },
  entries: { gap: ui.space[3] },
  bar: { flexDirection: 'row', alignItems: 'center', gap: ui.space[3] },
  search: { flex: 1, minWidth: 0 },
  orders: { flexWrap: 'wrap', justifyContent: 'flex-end' },
  matches: { flexGrow: 1 },
  count: { ...ui.type.caption, color: theme.colors.textSecondary },
  note: { ...ui.type.bodySmall, color: theme.colors.textSecondary },
}));
